import { StyleSheet } from 'react-native';
import type { Channel, Registration } from '../../core/model/types';
import { localizeDigits } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppText } from '../../ui/text/AppText';
import { DeviceWidget } from '../card/DeviceWidget';
import {
  isWcPulse,
  isWcSwitch,
  wcChannelLayoutValid,
  wcChannelReady,
} from '../commands/deviceCommandBuilder';
import {
  useConventionalDeviceController,
  type ConventionalDeviceController,
} from '../commands/useConventionalDeviceController';
import type { DeviceWidgetProps } from '../host/deviceWidgetProps';
import { devicePresentation, toggleChannelPresentation } from '../presentation';
import { channelTileState } from '../tiles/channelTileState';
import { DeviceChannelTile } from '../tiles/DeviceChannelTile';
import { DeviceControlGrid } from '../tiles/DeviceControlGrid';

/** Cells of a card; with more outputs the last one leads to the dialog. */
const CARD_CELLS = 4;
const MORE = 'more';

/** Whatever is only switched on and off: plugs, switches with up to four gangs and relay boxes. */
export function SimpleToggleDevice(props: DeviceWidgetProps) {
  const controller = useConventionalDeviceController(props);
  const { channels } = controller;
  const device = withChannels(props.reg, channels);
  const { icon, iconType } = devicePresentation(device);
  const isUsable = !isWcSwitch(device) || wcChannelLayoutValid(device);
  const states = channels.map((channel) =>
    channelTileState({ channel, momentary: isWcPulse(device, channel.index) }),
  );
  const tile = (channel: Channel, minimal: boolean) => (
    <ToggleTile {...{ device, controller, channel, minimal }} />
  );

  return (
    <DeviceWidget
      {...props}
      {...{ controller, icon, iconType }}
      active={states.some(({ on }) => on)}
      isUnknown={states.length > 0 && states.every(({ known }) => !known)}
      card={(openDetails) => (
        <>
          <DeviceControlGrid
            compact
            fixedColumns
            columns={CARD_CELLS}
            gap={6}
            items={cardItems(channels)}
            renderItem={(item) =>
              item === MORE ? (
                <MoreTile count={channels.length - CARD_CELLS + 1} onPress={openDetails} />
              ) : (
                tile(item, true)
              )
            }
          />
          {isUsable ? null : <Hint text={i18n.t('home.wcStateUnavailable')} />}
        </>
      )}
    >
      {isWcSwitch(device) ? (
        <Hint text={i18n.t(isUsable ? 'home.wcPulseHint' : 'home.wcStateUnavailable')} />
      ) : null}
      <DeviceControlGrid items={channels} renderItem={(channel) => tile(channel, false)} />
    </DeviceWidget>
  );
}

/** A demo device changes its channels only in the controller. */
function withChannels(reg: Registration, channels: readonly Channel[]): Registration {
  return { ...reg, device: { ...reg.device, channels } };
}

function cardItems(channels: readonly Channel[]): (Channel | typeof MORE)[] {
  return channels.length > CARD_CELLS
    ? [...channels.slice(0, CARD_CELLS - 1), MORE]
    : [...channels];
}

interface ToggleTileProps {
  device: Registration;
  controller: ConventionalDeviceController;
  channel: Channel;
  minimal: boolean;
}

function ToggleTile({ device, controller, channel, minimal }: ToggleTileProps) {
  const { index = 0 } = channel;
  const { canControl, online, pending, errors, commandStates } = controller;
  const command = commandStates[index];
  const isReady = !isWcSwitch(device) || wcChannelReady(device, channel);
  return (
    <DeviceChannelTile
      {...toggleChannelPresentation(device.device.ui_type, index)}
      channel={channel}
      minimal={minimal}
      momentary={isWcPulse(device, index)}
      pending={index in pending}
      error={errors[index]}
      unconfirmed={command?.status === 'unconfirmed'}
      dispatched={command?.dispatched}
      disabled={!canControl || !online || !isReady}
      onPress={(value) =>
        // A retry repeats all that was asked for, a timer included.
        void (errors[index]
          ? controller.retryChannelData(index)
          : controller.sendChannelData(index, { value }))
      }
    />
  );
}

function MoreTile({ count, onPress }: { count: number; onPress: () => void }) {
  const styles = useThemedStyles(makeStyles);
  const more = `+${localizeDigits(count)}`;
  return (
    <AppPressable
      accessibilityLabel={`${i18n.t('home.openDeviceDetails')}, ${more}`}
      onPress={onPress}
      style={styles.more}
    >
      <AppText style={styles.count}>{more}</AppText>
    </AppPressable>
  );
}

function Hint({ text }: { text: string }) {
  const styles = useThemedStyles(makeStyles);
  return <AppText style={styles.hint}>{text}</AppText>;
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    more: {
      minHeight: 48,
      flexGrow: 1,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.medium,
      backgroundColor: theme.background,
    },
    count: { fontFamily: font.bold, fontSize: textSize.body, color: theme.textSecondary },
    hint: {
      marginVertical: space.small,
      fontSize: textSize.small,
      color: theme.textSecondary,
      textAlign: 'center',
    },
  });
