import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { deviceKindOf, type SettingField } from '../../../core/model/deviceKinds';
import { type DeviceSettings, registrationSettingsSpec } from '../../../core/model/settings';
import type { Registration } from '../../../core/model/types';
import { row, textStart } from '../../../i18n/direction';
import { localizeDigits, percentSign } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import { font, space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useThemedStyles } from '../../../theme/ThemeProvider';
import { AppButton } from '../../../ui/buttons/AppButton';
import { AppSegmented } from '../../../ui/buttons/AppSegmented';
import { AppSwitch } from '../../../ui/buttons/AppSwitch';
import { Slider } from '../../../ui/lists/Slider';
import { SettingsSection } from '../../../ui/settings/SettingsSection';
import { AppText } from '../../../ui/text/AppText';
import type { DeviceSettingsController } from './createDeviceSettings';
import type { Feedback } from './feedback';
import { LINK_BITS, reportedSettings } from './settingsChange';
import { settingsOrder, switchTextsOf } from './settingTexts';

interface Props {
  registration: Registration;
  change: DeviceSettingsController['change'];
  disabled: boolean;
  pending: SettingField | null;
  feedback: Feedback;
}

/** One row for each setting that this kind of device has. */
export function SettingRows({ registration, change, disabled, pending, feedback }: Props) {
  const { name: kind } = deviceKindOf(registration);
  const isGateway = kind === 'modbus';
  const { editable, brightnessMin } = registrationSettingsSpec(registration);
  const settings = reportedSettings(registration);
  const shared = { settings, disabled, pending, feedback, change };
  return (
    <SettingsSection>
      {settingsOrder(kind)
        .filter((field) => editable.includes(field))
        .map((field) => {
          if (field === 'backlight') {
            return <Brightness key={field} {...shared} {...{ isGateway, brightnessMin }} />;
          }
          if (field === 'autoon') return <Links key={field} {...shared} />;
          if (field === 'theme') return <DisplayTheme key={field} {...shared} />;
          const texts = switchTextsOf(field, kind);
          if (!texts) return null;
          const isOn = settings[field] === 1;
          return (
            <Toggle
              key={field}
              label={i18n.t(texts.label)}
              description={i18n.t(isOn ? texts.on : texts.off)}
              unknown={feedback('unknown')}
              value={settings[field]}
              disabled={disabled}
              busy={pending === field}
              onChange={(next) => void change(field, next)}
            />
          );
        })}
    </SettingsSection>
  );
}

interface ToggleProps {
  label: string;
  description: string;
  /** Stands there while the device has not told the value. */
  unknown: string;
  value: number | undefined;
  disabled: boolean;
  busy: boolean;
  onChange: (next: boolean) => void;
}

function Toggle({ label, description, unknown, value, disabled, busy, onChange }: ToggleProps) {
  const styles = useThemedStyles(makeStyles);
  const isKnown = value !== undefined;
  return (
    <View style={styles.row}>
      <View style={styles.texts}>
        <AppText style={styles.label}>{label}</AppText>
        <AppText style={styles.description}>{description}</AppText>
        {isKnown ? null : <AppText style={styles.description}>{unknown}</AppText>}
      </View>
      <AppSwitch
        value={value === 1}
        disabled={disabled || !isKnown}
        loading={busy}
        onPress={onChange}
        accessibilityLabel={label}
        accessibilityHint={isKnown ? description : unknown}
      />
    </View>
  );
}

interface ControlProps extends Pick<Props, 'change' | 'disabled' | 'pending' | 'feedback'> {
  settings: DeviceSettings;
}

/** A draft until it is applied. */
function Brightness({
  settings: { backlight },
  change,
  disabled,
  pending,
  feedback,
  isGateway,
  brightnessMin,
}: ControlProps & { isGateway: boolean; brightnessMin: number }) {
  const styles = useThemedStyles(makeStyles);
  const [draft, setDraft] = useState<number | null>(null);
  const [moving, setMoving] = useState<number | null>(null);
  const shown = moving ?? draft ?? backlight;
  const title = i18n.t(isGateway ? 'modbusGateway.settings.backlight' : 'home.settings.backLight');
  const reported = backlight === undefined ? '—' : localizeDigits(backlight);
  async function apply(value: number) {
    if (await change('backlight', value)) setDraft(null);
  }
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <AppText style={[styles.label, styles.texts]}>{title}</AppText>
        <AppText style={styles.label}>
          {shown === undefined ? '—' : `${localizeDigits(shown)}${percentSign()}`}
        </AppText>
      </View>
      <AppText style={styles.description}>
        {isGateway
          ? i18n.t('modbusGateway.settings.backlightHint')
          : i18n.t('home.settings.backLightDescription', { value: reported })}
      </AppText>
      {shown === undefined ? (
        <AppText style={styles.description}>{feedback('unknown')}</AppText>
      ) : (
        <>
          <Slider
            value={shown}
            minimumValue={brightnessMin}
            maximumValue={100}
            step={1}
            disabled={disabled}
            onMove={setMoving}
            onRelease={setDraft}
            accessibilityLabel={title}
            valueText={`${localizeDigits(shown)}${percentSign()}`}
          />
          {draft !== null && draft !== backlight ? (
            <AppText style={styles.description}>
              {i18n.t(
                isGateway
                  ? 'modbusGateway.settings.reportedBrightness'
                  : 'home.settings.feedback.reportedBrightness',
                { value: reported },
              )}
            </AppText>
          ) : null}
          <AppButton
            title={feedback('apply')}
            textSize={textSize.body}
            disabled={disabled || shown === backlight}
            loading={pending === 'backlight'}
            onPress={() => void apply(shown)}
          />
        </>
      )}
    </View>
  );
}

/** Which other channels go with the main switch. */
function Links({ settings: { autoon }, change, disabled, pending, feedback }: ControlProps) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View>
      <View style={styles.card}>
        <AppText style={styles.label}>{i18n.t('home.settings.wcAutoon')}</AppText>
        <AppText style={styles.description}>{i18n.t('home.settings.wcAutoonHint')}</AppText>
      </View>
      {LINK_BITS.map((bit, position) => {
        const channel = localizeDigits(position + 2);
        const isPulse = bit === 1;
        return (
          <Toggle
            key={bit}
            label={i18n.t(
              isPulse ? 'home.settings.wcCouplingPulse' : 'home.settings.wcCouplingFollow',
              { channel },
            )}
            description={i18n.t(
              isPulse
                ? 'home.settings.wcCouplingPulseDescription'
                : 'home.settings.wcCouplingFollowDescription',
            )}
            unknown={feedback('unknown')}
            value={autoon === undefined ? undefined : Number((autoon & bit) !== 0)}
            disabled={disabled}
            busy={pending === 'autoon'}
            onChange={(next) => void change('autoon', next, bit)}
          />
        );
      })}
    </View>
  );
}

const THEMES = ['themeDefault', 'themeLight', 'themeDark'] as const;

function DisplayTheme({ settings: { theme }, change, disabled, feedback }: ControlProps) {
  const styles = useThemedStyles(makeStyles);
  const title = i18n.t('home.settings.theme');
  const name = theme === undefined ? undefined : THEMES[theme];
  return (
    <View style={styles.card}>
      <AppText style={styles.label}>{title}</AppText>
      <AppSegmented
        accessibilityLabel={title}
        value={theme}
        disabled={disabled || theme === undefined}
        onChange={(next) => void change('theme', next)}
        options={THEMES.map((key, value) => ({ value, label: i18n.t(`home.settings.${key}`) }))}
      />
      <AppText style={styles.description}>
        {name
          ? i18n.t('home.settings.themeDescription', { theme: i18n.t(`home.settings.${name}`) })
          : feedback('unknown')}
      </AppText>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: { padding: 14, gap: space.small },
    row: { padding: 14, flexDirection: row(), alignItems: 'center', gap: space.medium },
    head: { flexDirection: row(), alignItems: 'center', gap: space.medium },
    texts: { flex: 1 },
    label: { fontFamily: font.bold, fontSize: textSize.body, textAlign: textStart() },
    description: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
  });
