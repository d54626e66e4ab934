import { i18n } from '../../i18n/i18n';
import { openWifiSettings } from '../../platform/systemSettings';
import { AppButton } from '../../ui/buttons/AppButton';

/** Leads to where the phone joins the device's own network. A browser has no way there. */
export function WifiSettingsButton() {
  if (!openWifiSettings) return null;
  return (
    <AppButton
      title={i18n.t('products.wifiSettings')}
      onPress={() => void openWifiSettings?.().catch(() => undefined)}
    />
  );
}
