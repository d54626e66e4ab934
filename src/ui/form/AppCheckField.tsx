import { AppCheckBox, type CheckTitle } from './inputs/AppCheckBox';
import { FieldMessage } from './FieldMessage';
import { useFormField } from './formContext';

export function AppCheckField({ name, ...title }: { name: string } & CheckTitle) {
  const { value, setValue, error, showError } = useFormField(name);
  return (
    <>
      <AppCheckBox {...title} checked={Boolean(value)} onPress={setValue} />
      <FieldMessage error={error} visible={showError} />
    </>
  );
}
