import { i18n } from '../../i18n/i18n';
import type { ProductDetailRecord } from '../catalogue/catalogueRecords';
import { ProgressStep } from './ProgressStep';
import { PROVISIONING_NETWORK_MODE } from './provisioning/availability';
import { PROVISIONING_PHASE, PROVISIONING_STATUS } from './provisioning/provisioningState';
import { useProvisioningTask } from './provisioning/useProvisioningTask';
import { validationTask } from './setupTasks';
import { resolveValidationPresentation } from './validationPresentation';

interface Props {
  productDetail: ProductDetailRecord;
  nextStep: () => void;
  onFailed: () => void;
}

/** Waits until the device has joined the home's Wi-Fi, or could not. */
export function ProductWifiValidation({ productDetail, nextStep, onFailed }: Props) {
  const { local_url } = productDetail.firmware;
  const { state } = useProvisioningTask({
    enabled: local_url !== '',
    initialPhase: PROVISIONING_PHASE.VALIDATING,
    networkMode: PROVISIONING_NETWORK_MODE.LOCAL,
    operationKey: local_url,
    task: validationTask(local_url, nextStep),
  });
  const hasFailed = state.status === PROVISIONING_STATUS.FAILED;
  return (
    <ProgressStep
      {...resolveValidationPresentation(state)}
      status={state.status}
      action={hasFailed ? { title: i18n.t('products.tryAgain'), onPress: onFailed } : null}
    />
  );
}
