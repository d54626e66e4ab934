import { type ComponentProps, type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type DeviceCategory, deviceKindOf } from '../../core/model/deviceKinds';
import { useStore } from '../../core/shapes/useStore';
import { row } from '../../i18n/direction';
import { space } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { groupProps } from '../../ui/accessibility/groupProps';
import type { ChannelCommands } from '../commands/channelCommand';
import type { DeviceWidgetProps } from '../host/deviceWidgetProps';
import { keepDetails } from '../host/keptControllers';
import { useKeptController } from '../host/useKeptController';
import { DeviceCardHeader, deviceStanding, deviceStatusText } from './DeviceCardHeader';
import { DeviceCardMoreButton } from './DeviceCardMoreButton';
import { DeviceCardSurface } from './DeviceCardSurface';
import { DeviceFloorCard } from './DeviceFloorCard';
import { DeviceModal, type DeviceModalProps } from './DeviceModal';
import { useCardNotice } from './useCardNotice';

interface Props
  extends DeviceWidgetProps, Pick<DeviceModalProps, 'wide' | 'scrollable' | 'fill' | 'subtitle'> {
  /** What was asked of the device and has not ended well yet, whichever controller asked. */
  commands: Pick<ChannelCommands, 'pending' | 'errors'>;
  /** On or busy: lights up the marker on the floor plan. */
  active: boolean;
  /** The device has not said how it stands. */
  isUnknown?: boolean;
  /** The controls on the card. Gets the way into the dialog. */
  card: (openDetails: () => void) => ReactNode;
  /** The controls in the dialog say in words how their own command ended: its header need not. */
  controlsTell?: boolean;
  /** What the dialog shows. */
  children: ReactNode;
}

/** Kinds of devices that are on or off. */
const SWITCHED = new Set<DeviceCategory>(['lights', 'outlets', 'climate']);

/** The frame of a device: its card or its marker on the floor plan, and the dialog behind both. */
export function DeviceWidget({
  reg,
  float,
  onLongPress,
  onMorePress,
  loadingMore,
  icon,
  iconType,
  wide,
  scrollable,
  fill,
  subtitle,
  commands,
  active,
  isUnknown = false,
  card,
  controlsTell = false,
  children,
}: Props) {
  const details = useKeptController(keepDetails, reg);
  const isOpen = useStore(details);
  // Most dialogs are never opened; one that was may still be on its way out.
  const [hasOpened, setHasOpened] = useState(isOpen);
  if (isOpen && !hasOpened) setHasOpened(true);
  const notice = useCardNotice({ reg, commands, isUnknown });
  const { name } = reg;
  const online = !!reg.device.is_online;
  const bridged = reg.device.bridged_by != null;
  const open = () => details.publish(true);
  const textOf = controlsTell ? deviceStanding : deviceStatusText;
  return (
    <>
      {float ? (
        <DeviceFloorCard
          {...{ name, icon, iconType, online, bridged, active }}
          switches={SWITCHED.has(deviceKindOf(reg).category)}
          onPress={open}
        />
      ) : (
        <CardFrame
          {...{ name, icon, iconType, bridged, notice, onLongPress, onMorePress, loadingMore }}
          isOnline={online}
          onPress={open}
        >
          {card(open)}
        </CardFrame>
      )}
      {hasOpened ? (
        <DeviceModal
          visible={isOpen}
          setVisible={details.publish}
          title={name}
          subtitle={subtitle ?? textOf({ isOnline: online, bridged, notice })}
          {...{ icon, iconType, wide, scrollable, fill }}
        >
          {children}
        </DeviceModal>
      ) : null}
    </>
  );
}

interface CardFrameProps
  extends
    ComponentProps<typeof DeviceCardHeader>,
    Pick<DeviceWidgetProps, 'onLongPress' | 'onMorePress' | 'loadingMore'> {
  onPress: () => void;
  children: ReactNode;
}

/** Apart from the widget, so that a control that changes redraws neither the header nor the menu. */
function CardFrame({
  onPress,
  onLongPress,
  onMorePress,
  loadingMore,
  children,
  name,
  icon,
  iconType,
  bridged,
  isOnline,
  notice,
}: CardFrameProps) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View {...groupProps('group', name)}>
      <DeviceCardSurface
        accessibilityLabel={`${name}, ${deviceStanding({ isOnline, bridged, notice })}`}
        onPress={onPress}
        onLongPress={onLongPress}
      />
      <View style={styles.top}>
        <DeviceCardHeader {...{ name, icon, iconType, bridged, isOnline, notice }} />
        <DeviceCardMoreButton onPress={onMorePress} loading={loadingMore} />
      </View>
      <View style={styles.divider} />
      <View style={styles.controls}>{children}</View>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    top: {
      minHeight: 60,
      padding: space.small,
      paddingHorizontal: space.medium,
      flexDirection: row(),
      alignItems: 'center',
      pointerEvents: 'box-none',
    },
    divider: {
      height: StyleSheet.hairlineWidth,
      marginHorizontal: space.medium,
      backgroundColor: theme.divider,
      pointerEvents: 'none',
    },
    controls: { padding: space.medium, pointerEvents: 'box-none' },
  });
