import { StyleSheet, View } from 'react-native';
import type { Registration } from '../../../core/model/types';
import { deviceTypeOf } from '../../../devices/host/deviceTypes';
import { row } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { withAlpha } from '../../../theme/color';
import { font, radius, space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { FailureBoundary } from '../../../ui/state/FailureBoundary';
import { AppIcon } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import { useLargeText } from '../../../ui/text/useLargeText';
import { sceneEditorsOf } from '../../editors/sceneEditors';
import type { ActionFormProps, ConditionFormProps } from '../../editors/sceneForm';

/** What the device shall do: the form of its kind. */
export function DeviceActionEditor(props: ActionFormProps) {
  const { ActionEditor } = sceneEditorsOf(props.reg);
  if (!ActionEditor) return <NoForm />;
  return (
    <>
      <Identity reg={props.reg} hint={i18n.t('sceneBuilder.actionEditorHint')} />
      <FailureBoundary>
        <ActionEditor {...props} />
      </FailureBoundary>
    </>
  );
}

/** What the device is waited for: the form of its kind. */
export function DeviceTriggerEditor(props: ConditionFormProps) {
  const { ConditionEditor } = sceneEditorsOf(props.reg);
  if (!ConditionEditor) return <NoForm />;
  return (
    <>
      <Identity reg={props.reg} hint={i18n.t('sceneBuilder.conditionEditorHint')} />
      <FailureBoundary>
        <ConditionEditor {...props} />
      </FailureBoundary>
    </>
  );
}

function NoForm() {
  return <AppText style={noForm.text}>{i18n.t('products.notSupported')}</AppText>;
}

/** Which device the form is about. */
function Identity({ reg, hint }: { reg: Registration; hint: string }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { icon, iconType } = deviceTypeOf(reg);
  const lines = useLargeText() ? undefined : 2;
  return (
    <View style={styles.header}>
      <View style={styles.icon}>
        <AppIcon name={icon} type={iconType} size={24} color={theme.accent} />
      </View>
      <View style={styles.texts}>
        <AppText numberOfLines={lines} style={styles.name}>
          {reg.name || i18n.t('sceneBuilder.channel')}
        </AppText>
        <AppText numberOfLines={lines} style={styles.zone}>
          {reg.zone?.name || hint}
        </AppText>
      </View>
    </View>
  );
}

const noForm = StyleSheet.create({ text: { padding: space.huge, textAlign: 'center' } });

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    header: {
      minHeight: 64,
      paddingBottom: space.medium,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
      borderBottomWidth: 1,
      borderBottomColor: theme.divider,
    },
    icon: {
      width: 44,
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.medium,
      backgroundColor: withAlpha(theme.accent, 0x1a),
    },
    texts: { flex: 1 },
    name: { lineHeight: 24, fontFamily: font.bold },
    zone: { fontSize: textSize.note, lineHeight: 20, color: theme.textSecondary },
  });
