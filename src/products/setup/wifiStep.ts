import type { ProductDetailRecord } from '../catalogue/catalogueRecords';
import type { FirmwareType } from './provisioning/provisioningFlows';

/** What the wizard gives the step that hands the home's Wi-Fi to the device. */
export interface WifiStepProps {
  productDetail: ProductDetailRecord;
  firmwareType: FirmwareType;
  /** The name to begin with: the phone's own network, or the one that the device could not join. */
  ssid: string;
  /** Keeps the name for another try, when the device has taken the Wi-Fi. The password is never kept. */
  setSsid: (ssid: string) => void;
  /** The id that went to the device together with the Wi-Fi. */
  setRegID: (regID: string) => void;
  nextStep: () => void;
}
