import { Keyboard, StyleSheet, View } from 'react-native';
import { row, textStart } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppButton } from '../../../ui/buttons/AppButton';
import { AppSegmented } from '../../../ui/buttons/AppSegmented';
import { AppIcon } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import { SmallAction } from '../SmallAction';
import { SyncPanel } from '../SyncPanel';
import { BrightnessField, DistanceField } from './ConfigField';
import {
  DOORBELL_BRIGHTNESS_KEYS,
  DOORBELL_DISTANCE_KEYS,
  type DoorbellConfigKey,
  type DoorbellDraft,
} from './doorbellModel';
import { ResultPanel } from './ResultPanel';
import { SectionHeader } from './SectionHeader';
import { StatusTiles } from './StatusTiles';
import type { DoorbellController, DoorbellTab } from './useContactlessDoorbellController';

interface Props {
  controller: DoorbellController;
  /** The configuration is offered, too. */
  canManage?: boolean;
}

/** What the dialog of a doorbell shows. */
export function ContactlessDoorbellModal({ controller, canManage = false }: Props) {
  const { tab, showTab, draft, pending, syncState } = controller;

  function selectModalTab(next: DoorbellTab): void {
    Keyboard.dismiss();
    showTab(next);
  }

  return (
    <View style={layout.content}>
      {canManage ? (
        <AppSegmented
          accessibilityLabel={i18n.t('doorbell.modalTabs')}
          disabled={pending !== null}
          value={tab}
          onChange={selectModalTab}
          options={[
            { value: 'status', label: i18n.t('doorbell.statusTab'), icon: 'sensors' },
            { value: 'configuration', label: i18n.t('doorbell.configurationTab'), icon: 'tune' },
          ]}
        />
      ) : null}
      {!canManage || tab === 'status' ? (
        <StatusSection controller={controller} />
      ) : draft ? (
        <Editor controller={controller} draft={draft} />
      ) : (
        <SyncPanel
          icon="sync-alert"
          iconType="MaterialCommunityIcons"
          title={i18n.t('doorbell.syncRequired')}
          message={i18n.t('doorbell.syncDescription')}
          action={i18n.t('doorbell.syncNow')}
          onSync={() => syncState()}
        />
      )}
    </View>
  );
}

function StatusSection({ controller: { feedback } }: Pick<Props, 'controller'>) {
  const styles = useThemedStyles(makeStyles);
  return (
    <>
      <SectionHeader
        title={i18n.t('doorbell.liveStatus')}
        description={i18n.t('doorbell.liveDescription')}
      />
      <StatusTiles feedback={feedback} />
      {feedback.mode ? null : (
        <AppText style={styles.note}>{i18n.t('doorbell.feedbackWaiting')}</AppText>
      )}
    </>
  );
}

interface EditorProps extends Pick<Props, 'controller'> {
  draft: DoorbellDraft;
}

function Editor({ controller, draft }: EditorProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { authoritative, validation, dirtyKeys, pending, result, isOnline, canSave } = controller;
  const isPending = pending !== null;
  const isDirty = dirtyKeys.length > 0;
  const field = <Key extends DoorbellConfigKey>(fieldKey: Key) => ({
    fieldKey,
    value: draft[fieldKey],
    fallback: authoritative?.[fieldKey],
    error: validation.errors[fieldKey],
    disabled: isPending,
    onChange: controller.edit,
  });
  return (
    <>
      <SectionHeader
        title={i18n.t('doorbell.configuration')}
        description={i18n.t('doorbell.configurationDescription')}
        dirty={isDirty}
      />
      {DOORBELL_BRIGHTNESS_KEYS.map((key) => (
        <BrightnessField key={key} {...field(key)} />
      ))}
      {DOORBELL_DISTANCE_KEYS.map((key) => (
        <DistanceField key={key} {...field(key)} />
      ))}
      {isOnline ? null : (
        <View style={styles.offline}>
          <AppIcon
            name="cloud-off-outline"
            type="MaterialCommunityIcons"
            size={20}
            color={theme.textSecondary}
          />
          <AppText style={[styles.note, layout.grow]}>{i18n.t('doorbell.offlineSaveHint')}</AppText>
        </View>
      )}
      <View style={styles.buttons}>
        <View style={layout.grow}>
          <SmallAction
            label={i18n.t('public.discard')}
            disabled={!isDirty || isPending}
            onPress={controller.discard}
          />
        </View>
        <View style={layout.grow}>
          <AppButton
            title={i18n.t('public.save')}
            textSize={textSize.body}
            disabled={!canSave}
            loading={isPending}
            onPress={controller.save}
            style={layout.save}
          />
        </View>
      </View>
      <View style={layout.result}>
        <ResultPanel status={result?.status} pending={isPending} />
      </View>
    </>
  );
}

const layout = StyleSheet.create({
  content: { width: '100%', maxWidth: 660, gap: space.medium },
  grow: { flex: 1 },
  save: { marginVertical: 0 },
  // Always there, so that nothing moves under the finger.
  result: { minHeight: 64 },
});

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    note: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
    offline: { flexDirection: row(), alignItems: 'center', gap: space.small },
    buttons: { flexDirection: row(), gap: space.small },
  });
