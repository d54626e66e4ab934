import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ResourceId } from '../../core/model/types';
import { useStore } from '../../core/shapes/useStore';
import { i18n } from '../../i18n/i18n';
import { readNetworkState } from '../../platform/network';
import { allowWifiName } from '../../platform/wifiName';
import { columnWidth, space } from '../../theme/measures';
import { AppWizardStepIndicator } from '../../ui/form/AppWizardStepIndicator';
import { AppRequestState } from '../../ui/state/AppRequestState';
import type { ProductDetailRecord } from '../catalogue/catalogueRecords';
import { keepSetup } from './begunSetup';
import { ProductBlink } from './ProductBlink';
import { ProductConnection } from './ProductConnection';
import { ProductRegistration } from './ProductRegistration';
import { ProductWifi } from './ProductWifi';
import { ProductWifiValidation } from './ProductWifiValidation';
import { createSetupWizard, currentStep, type Progress, STEP_TITLES, stepsOf } from './setupWizard';

interface Props {
  productDetail: ProductDetailRecord;
  productPK: ResourceId;
  /** The home that gets the device. */
  familyPK: ResourceId;
  /** How far the set-up had come when the app was ended. */
  begun?: Progress;
}

async function readPhoneNetwork() {
  // Who does not let the app read the name of the Wi-Fi can type it.
  const isAllowed = await allowWifiName().catch(() => false);
  const { ssid } = await readNetworkState();
  return { ssid, isAllowed };
}

export function RegistrationWizard({ productDetail, productPK, familyPK, begun }: Props) {
  const [wizard] = useState(() =>
    createSetupWizard(readPhoneNetwork, productDetail.firmware.ssid_prefix, begun),
  );
  useEffect(() => {
    if (wizard.getSnapshot().ssid === null) void wizard.loadNetworkInfo();
  }, [wizard]);
  useEffect(
    () => keepSetup({ productPK, familyPK }, productDetail, wizard),
    [productPK, familyPK, productDetail, wizard],
  );
  const state = useStore(wizard);
  const { ssid, message, moduleInfo, firmwareType, regID } = state;
  if (ssid === null) {
    return (
      <AppRequestState
        state={message ? 'error' : 'loading'}
        message={message ?? i18n.t('products.wifiNameReason')}
        onRetry={message ? () => void wizard.loadNetworkInfo() : undefined}
      />
    );
  }

  const step = currentStep(state);
  const nextStep = () => wizard.nextStep(step);
  return (
    <>
      <View role="status" aria-live="polite" style={styles.steps}>
        <AppWizardStepIndicator
          steps={stepsOf(state).map((name) => ({ title: i18n.t(STEP_TITLES[name]) }))}
          current={state.current}
        />
      </View>
      {step === 'blink' ? (
        <ProductBlink
          productDetail={productDetail}
          notice={state.isNameRefused ? i18n.t('products.wifiNameRefused') : null}
          nextStep={nextStep}
        />
      ) : null}
      {step === 'connect' ? (
        <ProductConnection
          productDetail={productDetail}
          setModuleInfo={(found) => wizard.learn({ moduleInfo: found })}
          setFirmwareType={(found) => wizard.learn({ firmwareType: found })}
          nextStep={nextStep}
        />
      ) : null}
      {step === 'wifi' ? (
        <ProductWifi
          productDetail={productDetail}
          firmwareType={firmwareType}
          ssid={ssid}
          setSsid={(name) => wizard.learn({ ssid: name })}
          setRegID={(id) => wizard.learn({ regID: id })}
          nextStep={nextStep}
        />
      ) : null}
      {step === 'validate' ? (
        <ProductWifiValidation
          productDetail={productDetail}
          nextStep={nextStep}
          onFailed={() => wizard.goToStep('wifi')}
        />
      ) : null}
      {step === 'register' ? (
        <ProductRegistration
          moduleInfo={moduleInfo}
          regID={regID}
          familyPK={familyPK}
          resetStep={wizard.resetStep}
          // The phone has left the device's network, on which alone the device hears of another Wi-Fi.
          enterWifiAgain={() => wizard.goToStep('connect')}
        />
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  steps: {
    width: '100%',
    maxWidth: columnWidth + 2 * space.screen,
    paddingHorizontal: space.screen,
  },
});
