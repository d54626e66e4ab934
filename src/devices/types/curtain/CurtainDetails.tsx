import { useEffect, type ReactNode } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import type { Registration } from '../../../core/model/types';
import { useStore } from '../../../core/shapes/useStore';
import { i18n } from '../../../i18n/i18n';
import { space } from '../../../theme/measures';
import { groupProps } from '../../../ui/accessibility/groupProps';
import { AppSegmented } from '../../../ui/buttons/AppSegmented';
import { deviceChannelOf } from '../../commands/deviceChannel';
import type { ConventionalDeviceController } from '../../commands/useConventionalDeviceController';
import { canManageDeviceMechanisms } from '../../deviceAccess';
import { keepInDialog } from '../../host/keptControllers';
import { useKeptController } from '../../host/useKeptController';
import { channelDisplayName } from '../../tiles/channelDisplayName';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { DeviceDetails, SectionTitle } from '../../tiles/DeviceDetails';
import { DevicePanel } from '../../tiles/DevicePanel';
import { SwitchTile } from '../../tiles/SwitchTile';
import { CurtainDuration } from './CurtainDuration';
import type { CurtainParts } from './curtainLayout';
import { DirectionTile } from './DirectionTile';
import type { DurationDraft } from './durationDraft';

interface DialogState {
  tab: 'controls' | 'settings';
  /** The travel times that are being changed, by channel. */
  drafts: Readonly<Record<number, DurationDraft | undefined>>;
}

const keepDialog = keepInDialog<DialogState>({ tab: 'controls', drafts: {} });

interface Props {
  reg: Registration;
  controller: ConventionalDeviceController;
  parts: CurtainParts;
}

export function CurtainDetails({ reg, controller, parts: { curtains, toggles } }: Props) {
  const dialog = useKeptController(keepDialog, reg);
  const { tab, drafts } = useStore(dialog);
  const canManage = canManageDeviceMechanisms(controller.access);
  useEffect(() => {
    if (!canManage) dialog.startAnew();
  }, [canManage, dialog]);

  /** Reads the latest draft, which a fast thumb changes more often than the screen is drawn. */
  function edit(index: number, change: (draft?: DurationDraft) => DurationDraft | undefined) {
    const now = dialog.getSnapshot();
    dialog.publish({ ...now, drafts: { ...now.drafts, [index]: change(now.drafts[index]) } });
  }

  return (
    <DeviceDetails wide online={controller.online}>
      {canManage ? (
        <AppSegmented
          accessibilityLabel={i18n.t('home.curtainModalTabs')}
          value={tab}
          onChange={(next) => {
            Keyboard.dismiss();
            dialog.publish({ ...dialog.getSnapshot(), tab: next });
          }}
          options={[
            { value: 'controls', label: i18n.t('home.curtainControlsTab'), icon: 'tune' },
            { value: 'settings', label: i18n.t('home.curtainSettingsTab'), icon: 'settings' },
          ]}
        />
      ) : null}
      {canManage && tab === 'settings' ? (
        <>
          <DevicePanel
            icon="timer-cog-outline"
            title={i18n.t('home.curtainSettingsTitle')}
            hint={i18n.t('home.curtainSettingsDescription')}
          />
          {curtains.map(({ channel }) => (
            <Section key={channel.index} title={channelDisplayName(channel)}>
              <CurtainDuration
                name={channelDisplayName(channel)}
                channel={deviceChannelOf(controller, channel)}
                settings={reg.device.settings}
                draft={drafts[channel.index ?? 0]}
                edit={(change) => edit(channel.index ?? 0, change)}
              />
            </Section>
          ))}
        </>
      ) : (
        <>
          {toggles.length > 0 ? (
            <Section title={i18n.t('home.switchChannels')}>
              <DeviceControlGrid
                columns={2}
                items={toggles}
                renderItem={(channel) => <SwitchTile {...{ reg, controller, channel }} />}
              />
            </Section>
          ) : null}
          {curtains.map(({ channel, commands }) => (
            <Section key={channel.index} title={channelDisplayName(channel)}>
              <DeviceControlGrid
                columns={3}
                items={commands}
                renderItem={(command) => <DirectionTile {...{ controller, channel, command }} />}
              />
            </Section>
          ))}
        </>
      )}
    </DeviceDetails>
  );
}

function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View {...groupProps('group', title)} style={styles.section}>
      <SectionTitle>{title}</SectionTitle>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ section: { gap: space.small } });
