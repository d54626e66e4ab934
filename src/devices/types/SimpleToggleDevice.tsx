import { StyleSheet } from 'react-native';
import type { Channel } from '../../core/model/types';
import { localizeDigits } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppText } from '../../ui/text/AppText';
import { DeviceWidget } from '../card/DeviceWidget';
import { isWcPulse, isWcSwitch, wcChannelLayoutValid } from '../commands/deviceCommandBuilder';
import { useConventionalDeviceController } from '../commands/useConventionalDeviceController';
import type { DeviceWidgetProps } from '../host/deviceWidgetProps';
import { channelTileState } from '../tiles/channelTileState';
import { DeviceControlGrid } from '../tiles/DeviceControlGrid';
import { SwitchTile } from '../tiles/SwitchTile';

/** Cells of a card; with more outputs the last one leads to the dialog. */
const CARD_CELLS = 4;
const MORE = 'more';

/** Whatever is only switched on and off: plugs, switches with up to four gangs and relay boxes. */
export function SimpleToggleDevice(props: DeviceWidgetProps) {
  const controller = useConventionalDeviceController(props);
  const { channels } = controller;
  const { reg } = props;
  const isUsable = !isWcSwitch(reg) || wcChannelLayoutValid(reg);
  const states = channels.map((channel) =>
    channelTileState({ channel, momentary: isWcPulse(reg, channel.index) }),
  );
  const tile = (channel: Channel, minimal: boolean) => (
    <SwitchTile {...{ reg, controller, channel, minimal }} />
  );

  return (
    <DeviceWidget
      {...props}
      controlsTell
      commands={controller}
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
      {isWcSwitch(reg) ? (
        <Hint text={i18n.t(isUsable ? 'home.wcPulseHint' : 'home.wcStateUnavailable')} />
      ) : null}
      <DeviceControlGrid items={channels} renderItem={(channel) => tile(channel, false)} />
    </DeviceWidget>
  );
}

function cardItems(channels: readonly Channel[]): (Channel | typeof MORE)[] {
  return channels.length > CARD_CELLS
    ? [...channels.slice(0, CARD_CELLS - 1), MORE]
    : [...channels];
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
