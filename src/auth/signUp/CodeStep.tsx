/*
 * Shows the shared code form for the wizard of a sign-up; checking and resending happen in there.
 */
import { codeApi } from '../../core/api/endpoints/codeApi';
import { useApi } from '../../core/api/useApi';
import { CodeForm } from '../phoneCode/CodeForm';
import type { WizardContext } from '../phoneCode/codeWizard';

export function CodeStep({ context }: { context: WizardContext }) {
  const { request } = useApi(codeApi.sendCode);
  return <CodeForm context={context} send={request} />;
}
