import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { channelValue } from '../../core/model/merge';
import type { Channel } from '../../core/model/types';
import { i18n } from '../../i18n/i18n';
import { space } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppText } from '../../ui/text/AppText';
import { channelsInOrder } from '../commands/channels';
import type { DeviceWidgetProps } from '../host/deviceWidgetProps';
import { DeviceChannelTile } from '../tiles/DeviceChannelTile';
import { DeviceControlGrid } from '../tiles/DeviceControlGrid';
import { deviceStatusKey } from './DeviceCardHeader';
import { DeviceFloorCard } from './DeviceFloorCard';
import { DeviceModal } from './DeviceModal';

/** On the floor plan also a device that the app cannot control shows its state. */
export function FloorPlanDevice({ reg, icon, iconType }: DeviceWidgetProps) {
  const styles = useThemedStyles(makeStyles);
  const [isOpen, setIsOpen] = useState(false);
  const channels = channelsInOrder(reg);
  const online = Boolean(reg.device.is_online);
  const bridged = reg.device.bridged_by != null;
  return (
    <>
      <DeviceFloorCard
        {...{ icon, iconType, online, bridged }}
        name={reg.name}
        active={channels.some(isActive)}
        onPress={() => setIsOpen(true)}
      />
      <DeviceModal
        {...{ icon, iconType }}
        visible={isOpen}
        setVisible={setIsOpen}
        title={reg.name}
        subtitle={i18n.t(deviceStatusKey({ isOnline: online, bridged }))}
      >
        <AppText style={styles.note}>{i18n.t('products.notSupported')}</AppText>
        {channels.length > 0 ? (
          <DeviceControlGrid
            items={channels}
            renderItem={(channel) => (
              <DeviceChannelTile
                disabled
                channel={channel}
                icon={icon}
                activeIcon={icon}
                iconType={iconType}
              />
            )}
          />
        ) : (
          <AppText style={styles.note}>{i18n.t('home.noChannelState')}</AppText>
        )}
      </DeviceModal>
    </>
  );
}

function isActive(channel: Channel): boolean {
  const value = channelValue(channel);
  return (value ?? '') !== '' && Number.isFinite(Number(value)) && Number(value) !== 0;
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    note: { marginBottom: space.medium, color: theme.textSecondary, textAlign: 'center' },
  });
