import { useEffect, useEffectEvent, useId } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import type { PlainRecord } from '../../../core/model/types';
import { row, textStart } from '../../../i18n/direction';
import { localizeDigits } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import { font, radius, space, textSize, touchSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppButton } from '../../../ui/buttons/AppButton';
import { AppChip } from '../../../ui/buttons/AppChip';
import { AppPressable } from '../../../ui/buttons/AppPressable';
import { DigitField } from '../../../ui/form/inputs/DigitField';
import { AppIcon } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import type { DeviceChannel } from '../../commands/deviceChannel';
import { DeviceStepper } from '../../tiles/DeviceStepper';
import {
  buildCurtainDurationPatch,
  clampCurtainDuration,
  CURTAIN_DURATION_MAX,
  CURTAIN_DURATION_MIN,
  CURTAIN_DURATION_PRESETS,
  curtainDurationStepForHold,
  isCurtainDuration,
  parseCurtainDurationInput,
} from './curtainDuration';
import { draftOf, type DurationDraft, stepBy, typeInto } from './durationDraft';

interface Props {
  /** The name of the curtain. */
  name: string;
  channel: DeviceChannel;
  /** The settings of the device. */
  settings: PlainRecord | undefined;
  /** Missing while nobody changes the duration. */
  draft: DurationDraft | undefined;
  edit: (change: (draft?: DurationDraft) => DurationDraft | undefined) => void;
}

/** How long a curtain takes from one end to the other: shown, and changed with care. */
export function CurtainDuration({ name, channel, settings, draft, edit }: Props) {
  const styles = useThemedStyles(makeStyles);
  const { pending } = channel.stateOf(isDurationPatch);
  const reported = channel.data['duration'];
  const isConfirmed = !pending && draft?.isApplied === true && draft.seconds === reported;
  const close = useEffectEvent(() => edit(() => undefined));
  useEffect(() => {
    if (isConfirmed) close();
  }, [isConfirmed]);
  return (
    <View style={styles.box}>
      {isPressHoldEnabled(settings) ? <PressHoldHint /> : null}
      {draft && !isConfirmed ? (
        <DurationEditor {...{ name, channel, draft, edit }} />
      ) : (
        <DurationSummary {...{ name, channel }} onEdit={() => edit(() => draftOf(reported))} />
      )}
    </View>
  );
}

const isDurationPatch = (patch: PlainRecord) => 'duration' in patch;

/** The device's own mode, in which a curtain moves only while its button is held. */
const isPressHoldEnabled = (settings: PlainRecord | undefined) =>
  settings?.['presshold'] === 1 || settings?.['presshold'] === true;

const durationText = (seconds: number) =>
  `${localizeDigits(seconds)}\u00A0${i18n.t('home.secondsShort')}`;

function PressHoldHint() {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.row}>
      <AppIcon
        name="gesture-tap-hold"
        type="MaterialCommunityIcons"
        size={20}
        color={theme.accent}
      />
      <AppText style={[styles.note, styles.grow]}>
        {i18n.t('home.settings.pressholdDurationHint')}
      </AppText>
    </View>
  );
}

interface SummaryProps extends Pick<Props, 'name' | 'channel'> {
  onEdit: () => void;
}

function DurationSummary({ name, channel, onEdit }: SummaryProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { pending, error, disabled } = channel.stateOf(isDurationPatch);
  const { duration } = channel.data;
  const isKnown = isCurtainDuration(duration);
  const label = i18n.t('home.curtainTravelDuration');
  const value = isKnown ? durationText(duration) : '—';
  return (
    <AppPressable
      accessibilityLabel={`${name}, ${label}, ${value}`}
      accessibilityHint={i18n.t('home.curtainEditDurationHint')}
      busy={pending}
      disabled={disabled || !isKnown}
      onPress={onEdit}
      style={[styles.row, styles.summary, (disabled || pending) && styles.faded]}
    >
      <AppText style={[styles.label, styles.grow]}>{label}</AppText>
      <AppText style={[styles.value, error !== false && styles.failed]}>{value}</AppText>
      <AppIcon
        name="pencil-outline"
        type="MaterialCommunityIcons"
        size={20}
        color={disabled ? theme.textSecondary : theme.accent}
      />
    </AppPressable>
  );
}

interface EditorProps extends Pick<Props, 'name' | 'channel' | 'edit'> {
  draft: DurationDraft;
}

function DurationEditor({ name, channel, draft, edit }: EditorProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const titleId = useId();
  const { pending, error, disabled } = channel.stateOf(isDurationPatch);
  const reported = clampCurtainDuration(channel.data['duration']);
  const isLocked = disabled || pending || !isCurtainDuration(channel.data['duration']);
  const entered = parseCurtainDurationInput(draft.text);
  const isRetry = error !== false && draft.isApplied === true;
  const change = (next: (now: DurationDraft) => DurationDraft) =>
    edit((now) => (now && !isLocked ? next(now) : now));

  function apply(): void {
    if (entered === null) return;
    Keyboard.dismiss();
    edit((now) => now && { ...now, isApplied: true });
    channel.send(buildCurtainDurationPatch(entered));
  }

  return (
    <>
      <View style={styles.row}>
        <View style={styles.grow}>
          <AppText id={titleId} style={styles.label}>
            {i18n.t('home.curtainTravelDuration')}
          </AppText>
          <AppText style={styles.note}>
            {i18n.t('home.curtainDurationCurrent', { duration: durationText(reported) })}
          </AppText>
        </View>
        <AppIcon
          name="timer-cog-outline"
          type="MaterialCommunityIcons"
          size={24}
          color={theme.accent}
        />
      </View>
      <DeviceStepper
        repeats
        hint={i18n.t('home.curtainDurationHoldHint')}
        decrease={{
          label: `${name}, ${i18n.t('home.curtainDecreaseDuration')}`,
          disabled: isLocked || draft.seconds <= CURTAIN_DURATION_MIN,
        }}
        increase={{
          label: `${name}, ${i18n.t('home.curtainIncreaseDuration')}`,
          disabled: isLocked || draft.seconds >= CURTAIN_DURATION_MAX,
        }}
        onStep={(direction, heldFor) =>
          change((now) => stepBy(now, direction * curtainDurationStepForHold(heldFor)))
        }
      >
        <View style={styles.entry}>
          <DigitField
            label={`${name}, ${i18n.t('home.curtainDurationInputLabel')}`}
            labelId={titleId}
            hint={i18n.t('home.curtainDurationRangeHint')}
            value={draft.text}
            onChange={(digits) => change((now) => typeInto(now, digits))}
            length={3}
            invalid={entered === null}
            disabled={isLocked}
            style={styles.field}
          />
          <AppText aria-hidden style={styles.unit}>
            {i18n.t('home.secondsShort')}
          </AppText>
        </View>
      </DeviceStepper>
      <AppText style={styles.note}>{i18n.t('home.curtainDurationRangeHint')}</AppText>
      <AppText style={styles.label}>{i18n.t('home.curtainDurationPresets')}</AppText>
      <View style={styles.presets}>
        {CURTAIN_DURATION_PRESETS.map((seconds) => (
          <AppChip
            key={seconds}
            label={durationText(seconds)}
            active={entered === seconds}
            disabled={isLocked}
            onPress={() => change(() => draftOf(seconds))}
            style={styles.preset}
          />
        ))}
      </View>
      <AppText role="status" style={[styles.note, styles.status]}>
        {entered === null ? i18n.t('home.curtainDurationInvalid') : null}
        {entered !== null && error ? i18n.t('home.curtainDurationApplyFailed') : null}
      </AppText>
      <View style={styles.row}>
        <AppPressable
          accessibilityLabel={i18n.t('public.cancel')}
          disabled={pending}
          onPress={() => {
            Keyboard.dismiss();
            edit(() => undefined);
          }}
          style={[styles.cancel, pending && styles.faded]}
        >
          <AppText style={styles.label}>{i18n.t('public.cancel')}</AppText>
        </AppPressable>
        <AppButton
          title={i18n.t(isRetry ? 'public.tryAgain' : 'home.curtainApplyDuration')}
          textSize={14}
          disabled={isLocked || entered === null || entered === reported}
          loading={pending}
          onPress={apply}
          style={styles.apply}
        />
      </View>
    </>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    box: {
      padding: space.medium,
      gap: space.small,
      borderRadius: radius.medium,
      backgroundColor: theme.background,
    },
    row: { flexDirection: row(), alignItems: 'center', gap: space.small },
    grow: { flex: 1 },
    summary: { minHeight: touchSize, borderRadius: radius.small },
    faded: { opacity: 0.55 },
    label: { fontSize: textSize.note, textAlign: textStart() },
    value: { fontFamily: font.bold, fontSize: textSize.body },
    failed: { color: theme.dangerText },
    note: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
    entry: { flexDirection: row(), alignItems: 'center', gap: space.small },
    field: { width: 84, fontFamily: font.bold, fontSize: textSize.heading },
    unit: { fontSize: textSize.note, color: theme.textSecondary },
    presets: { flexDirection: row(), flexWrap: 'wrap', gap: space.small },
    preset: { flexGrow: 1, justifyContent: 'center', paddingHorizontal: space.small },
    // Keeps its place while there is nothing to say.
    status: { minHeight: 20, color: theme.dangerText },
    cancel: {
      minHeight: touchSize,
      paddingHorizontal: space.large,
      justifyContent: 'center',
      borderRadius: radius.small,
    },
    apply: { flex: 1, width: 'auto', marginVertical: 0 },
  });
