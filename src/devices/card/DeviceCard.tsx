import { StyleSheet, View } from 'react-native';
import { useDevice, useDeviceAccess } from '../../core/family/useLiveHome';
import type { ResourceId } from '../../core/model/types';
import { i18n } from '../../i18n/i18n';
import { elevation } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { FailureBoundary } from '../../ui/state/FailureBoundary';
import { isDemoDevice } from '../deviceIdentity';
import { DeviceProvider } from '../host/DeviceContext';
import { deviceTypeOf } from '../host/deviceTypes';
import { useDeviceMenu } from '../menu/DeviceMenuProvider';
import { DeviceReorderAccessibilityProvider } from './DeviceReorderAccessibility';
import { FloorPlanDevice } from './FloorPlanDevice';

interface Props {
  /** Names the device: the key of its registration. */
  pk: ResourceId;
  /** Draw the marker of the floor plan. */
  float?: boolean;
  onLongPress?: () => void;
  /** One place earlier or later, where devices can be put in order. */
  onMoveUp?: () => void;
  onMoveDown?: () => void;
  /** Its place in that order, counted from one, and how many devices there are. */
  place?: number;
  count?: number;
  reorderBusy?: boolean;
}

/** One device of the home, with its controls and its menu. */
export function DeviceCard({
  pk,
  float = false,
  onLongPress,
  onMoveUp,
  onMoveDown,
  place = 1,
  count = 1,
  reorderBusy = false,
}: Props) {
  const styles = useThemedStyles(makeStyles);
  const reg = useDevice(pk);
  const { canView, canUse, canEdit } = useDeviceAccess(pk);
  const menu = useDeviceMenu(pk);
  if (!reg) return null;
  if (!canView) {
    const message = i18n.t('home.deviceAccessUnavailable');
    return <AppRequestState compact state="permission" message={message} />;
  }
  const { Widget, ...look } = deviceTypeOf(reg);
  const hasMenu = canUse && !float && !isDemoDevice(reg);
  const canMove = canEdit && Boolean(onMoveUp ?? onMoveDown);
  return (
    <DeviceReorderAccessibilityProvider
      value={canMove ? { onMoveUp, onMoveDown, place, count, busy: reorderBusy } : null}
    >
      <DeviceProvider value={pk}>
        <View style={float ? null : styles.card}>
          <FailureBoundary
            // A list may hand this very card to another device: nothing of the first one may remain.
            key={`${pk} ${reg.device.pk}`}
            name={reg.name}
            fallback={float && <FloorPlanDevice {...{ ...look, reg, float }} />}
          >
            <Widget
              {...{ ...look, reg, float }}
              onLongPress={canEdit ? onLongPress : undefined}
              onMorePress={hasMenu ? menu.open : undefined}
              loadingMore={menu.isBusy}
            />
          </FailureBoundary>
        </View>
      </DeviceProvider>
    </DeviceReorderAccessibilityProvider>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      ...elevation.card,
      flexGrow: 1,
      borderRadius: 16,
      overflow: 'hidden',
      backgroundColor: theme.surface,
    },
  });
