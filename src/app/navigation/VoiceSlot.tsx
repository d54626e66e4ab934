import { useIsFocused } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { runtimeConfig } from '../../core/config/runtimeConfig';
import { useSelectedFamily } from '../../core/family/useLiveHome';
import { SHOW_MOCK_DEVICE_CARDS } from '../../core/flags';
import type { ResourceId } from '../../core/model/types';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { featureAllowed, voiceEntitled } from '../../core/panel/policy';
import { useStore } from '../../core/shapes/useStore';
import { space } from '../../theme/measures';
import { lazyPart } from '../../ui/state/lazyPart';
import {
  TAB_BAR_HEIGHT,
  TAB_BAR_PHONE_GUTTER,
  TAB_BAR_RAISE,
  tabBarBottomInset,
} from '../../ui/tabChrome/tabBarLayout';

/** The home that people can speak to from the tab bar; null where they cannot. */
export function useVoiceHome(): ResourceId | null {
  const isFocused = useIsFocused();
  const isEntitled = useStore(runtimeConfig, voiceEntitled);
  const familyPK = useSelectedFamily((family) => family?.pk ?? null);
  const { enabled, status, config } = usePanelPolicy();
  const isAllowed = !enabled || (status === 'ready' && featureAllowed(config, 'voice'));
  return isFocused && isEntitled && isAllowed && !SHOW_MOCK_DEVICE_CARDS ? familyPK : null;
}

const VoiceAssistantControl = lazyPart(
  () =>
    import('../../media/voice/VoiceAssistantControl').then(
      (module) => module.VoiceAssistantControl,
    ),
  null,
  null,
);

/** Stands out of the middle of the bar, or above it. */
export function VoiceSlot({ familyPK, isAbove }: { familyPK: ResourceId; isAbove: boolean }) {
  const bottom = tabBarBottomInset(useSafeAreaInsets().bottom);
  return (
    <View
      style={[
        styles.layer,
        { bottom: bottom + (isAbove ? TAB_BAR_HEIGHT + space.small : TAB_BAR_RAISE) },
      ]}
    >
      <VoiceAssistantControl key={familyPK} familyPK={familyPK} />
    </View>
  );
}

const styles = StyleSheet.create({
  layer: {
    position: 'absolute',
    left: TAB_BAR_PHONE_GUTTER,
    right: TAB_BAR_PHONE_GUTTER,
    pointerEvents: 'box-none',
  },
});
