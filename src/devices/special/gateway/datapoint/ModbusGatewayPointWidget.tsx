/*
 * Draws one datapoint as a tile: its look, its state, its last reading, the control for it and the
 * news about commands. The tile works out once whether the point takes a command now, and that
 * answer both disables the control and guards the sending. A command travels from DatapointControl
 * up to execute, through a question if the point asks for one, and on to the controller. The
 * smaller components below the tile hold no state and draw from their props, so a new point from
 * the parent is enough to refresh them.
 */
import { StyleSheet, View } from 'react-native';
import { alignStart, ltrLayout, row, textStart } from '../../../../i18n/direction';
import { i18n } from '../../../../i18n/i18n';
import { withAlpha } from '../../../../theme/color';
import { font, radius, space, textSize } from '../../../../theme/measures';
import type { Theme } from '../../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../../theme/ThemeProvider';
import { AppAlert2B } from '../../../../ui/dialogs/alerts';
import { AppIcon } from '../../../../ui/text/AppIcon';
import { AppText } from '../../../../ui/text/AppText';
import { AutoDirectionText } from '../../../../ui/text/AutoDirectionText';
import type { GatewayController } from '../controller/createGatewayController';
import type {
  ModbusGatewayOperation,
  ModbusGatewayWriteResult,
} from '../controller/createGatewayWrites';
import { canControlModbusGatewayPoint, resolveModbusGatewayControl } from '../model/control';
import type { DatapointValue, ModbusDatapoint } from '../model/datapoint';
import { MODBUS_GATEWAY_QUALITY } from '../model/format';
import { findModbusGatewayOption, modbusGatewayIdentityKey } from '../model/points';
import { DatapointControl } from './DatapointControl';
import { Feedback } from './Feedback';
import {
  disabledReasonKey,
  formatTimestamp,
  formatValue,
  isValueShown,
  type TileSituation,
  type Visual,
  visualOf,
} from './pointPresentation';
import { StateChips } from './StateChips';

/**
 * The tile keeps nothing of its own about a command: pending and result come in from the parent,
 * and the tile shows whichever it is given.
 */
export interface DatapointTileProps {
  point: ModbusDatapoint;
  /**
   * Carries no word about a pending command, because TileSituation leaves that field out. The tile
   * adds it from its own prop where it works out isFree.
   */
  situation: TileSituation;
  /** The command that awaits the last word of the gateway. */
  pending?: ModbusGatewayOperation;
  /** How the last command ended. */
  result?: ModbusGatewayWriteResult;
  /**
   * The tile calls execute itself and hands drafts on to DatapointControl untouched.
   */
  controller: Pick<GatewayController, 'execute' | 'drafts'>;
}

/** One value of the plant, with what can be done to it. */
export function ModbusGatewayPointWidget({
  point,
  situation,
  pending,
  result,
  controller,
}: DatapointTileProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  // Worked out once and shared, so the header icon, the reading and the control agree on the
  // colour.
  const visual = visualOf(point, theme);
  const kind = resolveModbusGatewayControl(point);
  // The barrier and transportReady are fields that TileSituation adds to GatewaySituation, so they
  // are tested here, before the model is asked about the rest. The pending command goes in as a
  // plain yes or no.
  const isFree =
    !situation.barrier &&
    situation.transportReady &&
    canControlModbusGatewayPoint(point, { ...situation, pending: pending !== undefined });
  // Reads the quality that the point itself carries, without regard to deviceOnline. It tints the
  // tile, and the fault text appears if the point also has an error text that is not empty.
  const isBroken = point.quality === MODBUS_GATEWAY_QUALITY.ERROR;

  // Controls of triggers call this without a value, and undefined is then passed on to the
  // controller. A call that arrives while the tile is not free is dropped silently.
  function execute(value?: DatapointValue): void {
    if (!isFree) return;
    // Taken at the press and kept by the closure below. If the parent delivers a newer point while
    // the question is open, the command still goes out with the revision that the person was asked
    // about.
    const { title, revision, confirm } = point;
    // The controller looks again: much can change while someone thinks about the question.
    const send = () => void controller.execute(modbusGatewayIdentityKey(point), value, revision);
    // Without a question the command leaves at once, and the return keeps the dialog from opening
    // after it.
    if (!confirm) return send();
    const question = i18n.t('modbusGateway.confirmBody', { point: title });
    AppAlert2B(i18n.t('modbusGateway.confirmTitle'), question, send);
  }

  // The reason for being disabled is left out while a command is pending: disabledReasonKey has no
  // case for that and, with nothing else wrong, would end at the read-only text. Dimming is
  // limited to commandable points, so a plain reading keeps its full strength. The feedback area
  // stays in place for commandable points even when empty; other points get it once there is a
  // pending command or a result.
  return (
    <View
      style={[
        styles.tile,
        isBroken && styles.broken,
        point.commandable && !isFree && styles.dimmed,
      ]}
    >
      <Header point={point} visual={visual} />
      <StateChips {...{ point, kind }} {...situation} />
      <Reading point={point} color={visual.color} />
      <DatapointControl
        {...{ point, kind, visual, execute }}
        disabled={!isFree}
        drafts={controller.drafts}
      />
      {isBroken && point.error ? <Fault text={point.error} /> : null}
      {point.commandable && !isFree && !pending ? (
        <AppText style={styles.note}>{i18n.t(disabledReasonKey(point, situation))}</AppText>
      ) : null}
      {point.commandable || pending || result ? (
        <View style={styles.feedback}>
          <Feedback pending={pending} result={result} />
        </View>
      ) : null}
    </View>
  );
}

/**
 * The description needs both the display setting and a text that is not empty; otherwise the title
 * stands alone, centred beside the icon.
 */
function Header({ point, visual }: { point: ModbusDatapoint; visual: Visual }) {
  const styles = useThemedStyles(makeStyles);
  const { title, description, display } = point;
  return (
    <View style={styles.header}>
      <View style={[styles.icon, { backgroundColor: withAlpha(visual.color, 0x18) }]}>
        <AppIcon name={visual.icon} type="MaterialCommunityIcons" size={24} color={visual.color} />
      </View>
      <View style={styles.titles}>
        <AutoDirectionText numberOfLines={3} style={styles.title}>
          {title}
        </AutoDirectionText>
        {display.showDescription && description ? (
          <AutoDirectionText numberOfLines={4} style={styles.description}>
            {description}
          </AutoDirectionText>
        ) : null}
      </View>
    </View>
  );
}

/** What the gateway reported, and when. */
function Reading({ point, color }: { point: ModbusDatapoint; color: string }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { title, value, widget, sampledAt, history, display } = point;
  // Decides between the value and a dash. In English, a value of 10 with unit % in good quality
  // reads "10" and "%"; the same value in error quality reads "—" without a unit, although the
  // point still holds 10.
  const isShown = isValueShown(point);
  // Looked up even when the value is hidden, so the note about an unknown option below also asks
  // for isShown. Otherwise a select without a usable value would be reported as having a strange
  // one.
  const option = findModbusGatewayOption(point, value);
  const text = isShown ? formatValue(point, value, option) : '—';
  const unit = isShown ? point.unit : '';
  // A hidden value or a point without a unit puts an empty text into the sentence, which is why
  // the label is trimmed before use.
  const label = i18n.t('modbusGateway.valueAccessibility', { point: title, value: text, unit });
  // The value and its unit form one accessible group with one label, so they are read out
  // together. The sample time is shown even when the value is hidden. It is compared with null, so
  // a time of 0 would still be formatted as a time.
  return (
    <>
      <View accessible role="group" aria-label={label.trim()} style={styles.reading}>
        <AutoDirectionText numberOfLines={3} style={[styles.value, { color }]}>
          {text}
        </AutoDirectionText>
        {unit ? <AppText style={styles.unit}>{unit}</AppText> : null}
      </View>
      <View style={styles.sample}>
        <AppIcon
          name="clock-outline"
          type="MaterialCommunityIcons"
          size={14}
          color={theme.textSecondary}
        />
        <AppText style={styles.note}>
          {sampledAt === null
            ? i18n.t('modbusGateway.sampleTimeUnavailable')
            : i18n.t('modbusGateway.sampledAt', { time: formatTimestamp(sampledAt) })}
        </AppText>
      </View>
      {widget === 'select' && isShown && !option ? (
        <AppText style={styles.note}>{i18n.t('modbusGateway.unknownOption')}</AppText>
      ) : null}
      {history.enabled && display.showHistory ? (
        <AppText style={styles.note}>{i18n.t('modbusGateway.historyUnavailable')}</AppText>
      ) : null}
    </>
  );
}

/** What is wrong with the datapoint, in the gateway's own words. */
function Fault({ text }: { text: string }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.fault}>
      <AppIcon
        name="alert-circle-outline"
        type="MaterialCommunityIcons"
        size={18}
        color={theme.danger}
      />
      <AutoDirectionText style={styles.faultText}>{text}</AutoDirectionText>
    </View>
  );
}

/**
 * The reading spreads ltrLayout and fixes its direction to 'row', while the other rows ask row():
 * a number stays in front of its unit in right-to-left languages too. The tile lists broken after
 * tile, so the tint replaces the usual background.
 */
const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    tile: {
      flexGrow: 1,
      minHeight: 180,
      padding: space.medium,
      gap: space.small,
      borderWidth: 1,
      borderColor: theme.divider,
      borderRadius: radius.medium,
      backgroundColor: theme.background,
    },
    broken: { backgroundColor: withAlpha(theme.danger, 0x0d) },
    dimmed: { opacity: 0.84 },
    header: { flexDirection: row(), gap: space.medium },
    icon: {
      width: 42,
      height: 42,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.medium,
    },
    titles: { flex: 1, minWidth: 0, justifyContent: 'center' },
    title: { fontFamily: font.bold, fontSize: textSize.body, textAlign: textStart() },
    description: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
    reading: {
      ...ltrLayout,
      maxWidth: '100%',
      alignSelf: alignStart(),
      flexDirection: 'row',
      alignItems: 'baseline',
      gap: space.tiny,
    },
    value: { flexShrink: 1, fontFamily: font.bold, fontSize: 24 },
    unit: { fontSize: textSize.note, color: theme.textSecondary },
    sample: { flexDirection: row(), alignItems: 'center', gap: space.tiny },
    note: {
      flexShrink: 1,
      fontSize: textSize.small,
      color: theme.textSecondary,
      textAlign: textStart(),
    },
    fault: {
      padding: space.small,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.small,
      borderRadius: radius.small,
      backgroundColor: withAlpha(theme.danger, 0x12),
    },
    faultText: {
      flex: 1,
      fontSize: textSize.small,
      color: theme.dangerText,
      textAlign: textStart(),
    },
    // Kept free, so that nothing moves under the finger when there is news.
    feedback: { minHeight: 53, justifyContent: 'flex-end' },
  });
