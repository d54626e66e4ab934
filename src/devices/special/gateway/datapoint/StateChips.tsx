/*
 * Sums up a datapoint in a row of small chips: its connection, its quality and whether it can be
 * controlled. A gateway that is offline outranks the online flag of the point, so the two are not
 * shown side by side. The looks of the quality come from a shared table, while the other chips are
 * fixed here.
 */
import { StyleSheet, View } from 'react-native';
import { row } from '../../../../i18n/direction';
import { i18n } from '../../../../i18n/i18n';
import { textTone, withAlpha } from '../../../../theme/color';
import { radius, space, textSize } from '../../../../theme/measures';
import { useActiveTheme } from '../../../../theme/ThemeProvider';
import { AppIcon, type IconName } from '../../../../ui/text/AppIcon';
import { AppText } from '../../../../ui/text/AppText';
import type { GatewayControl } from '../model/control';
import type { ModbusDatapoint } from '../model/datapoint';
import { qualityNow } from '../model/points';
import { QUALITY_LOOKS, type TileSituation } from './pointPresentation';

/**
 * Takes two fields of the situation; the tile spreads the whole of it, and the rest goes unused
 * here.
 */
interface Props extends Pick<TileSituation, 'deviceOnline' | 'barrier'> {
  point: ModbusDatapoint;
  kind: GatewayControl;
}

/** How a datapoint stands, in a few words. */
export function StateChips({ point, deviceOnline, barrier, kind }: Props) {
  const { theme } = useActiveTheme();
  // Asks qualityNow, which also gets deviceOnline, instead of reading point.quality directly. The
  // look names a tone of the theme and not a colour, so the chip follows the palette.
  const quality = QUALITY_LOOKS[qualityNow(point, deviceOnline)];
  // A read-only point shows its chip even behind a barrier. A point with a control shows the
  // control chip if there is no barrier; with one, the row ends after the quality.
  return (
    <View style={[styles.chips, { flexDirection: row() }]}>
      {!deviceOnline ? (
        <StateChip
          icon="cloud-off-outline"
          text={i18n.t('modbusGateway.gatewayOfflineShort')}
          color={theme.textSecondary}
        />
      ) : point.online ? (
        <StateChip
          icon="lan-connect"
          text={i18n.t('modbusGateway.datapointOnline')}
          color={theme.success}
        />
      ) : (
        <StateChip
          icon="lan-disconnect"
          text={i18n.t('modbusGateway.datapointOffline')}
          color={theme.textSecondary}
        />
      )}
      <StateChip icon={quality.icon} text={i18n.t(quality.textKey)} color={theme[quality.tone]} />
      {kind === 'readonly' ? (
        <StateChip
          icon="eye-outline"
          text={i18n.t('modbusGateway.readOnlyShort')}
          color={theme.textSecondary}
        />
      ) : null}
      {kind === 'readonly' || barrier ? null : (
        <StateChip
          icon="tune-variant"
          text={i18n.t('modbusGateway.controlShort')}
          color={theme.accent}
        />
      )}
    </View>
  );
}

/**
 * One colour feeds the icon, the faint background and the text, but the text passes through
 * textTone together with the theme background first.
 */
function StateChip({ icon, text, color }: { icon: IconName; text: string; color: string }) {
  const { theme } = useActiveTheme();
  return (
    <View style={[styles.chip, { flexDirection: row(), backgroundColor: withAlpha(color, 0x14) }]}>
      <AppIcon name={icon} type="MaterialCommunityIcons" size={14} color={color} />
      <AppText style={[styles.text, { color: textTone(theme.background, color) }]}>{text}</AppText>
    </View>
  );
}

/**
 * A plain constant, because nothing in it depends on theme or direction; the components add both
 * while rendering.
 */
const styles = StyleSheet.create({
  chips: { flexWrap: 'wrap', gap: space.tiny },
  chip: {
    paddingHorizontal: space.small,
    paddingVertical: space.hair,
    alignItems: 'center',
    gap: space.tiny,
    borderRadius: radius.small,
  },
  text: { fontSize: textSize.tiny, lineHeight: 18 },
});
