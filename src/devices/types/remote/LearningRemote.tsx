import { Fragment, useEffect, useState } from 'react';
import { useStore } from '../../../core/shapes/useStore';
import { i18n, type PlainTextKey } from '../../../i18n/i18n';
import { AppSegmented } from '../../../ui/buttons/AppSegmented';
import { DeviceWidget } from '../../card/DeviceWidget';
import { type DeviceChannel, firstChannelOf } from '../../commands/deviceChannel';
import {
  type ConventionalDeviceController,
  useConventionalDeviceController,
} from '../../commands/useConventionalDeviceController';
import { stopsMovement } from '../../commands/deviceCommandBuilder';
import { keepCommander } from '../../commands/deviceLine';
import { canManageDeviceMechanisms } from '../../deviceAccess';
import type { DeviceWidgetProps } from '../../host/deviceWidgetProps';
import { useKeptController } from '../../host/useKeptController';
import { DeviceCommandTile } from '../../tiles/DeviceCommandTile';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { DeviceDetails, SectionTitle } from '../../tiles/DeviceDetails';
import { DeviceMetricTile, type DeviceMetricTileProps } from '../../tiles/DeviceMetricTile';
import { DevicePanel } from '../../tiles/DevicePanel';
import { createRemoteLearning, type RemoteLearning } from './createRemoteLearning';
import { countLearned, isLearned, type RemoteKey, remoteCommandPatch } from './remoteKeys';

interface KeyGroup {
  title: string;
  /** Each button is read out with the title, where other groups have buttons of the same name. */
  isSaid?: boolean;
  columns: number;
  keys: readonly RemoteKey[];
}

interface RemoteTexts {
  tabs: PlainTextKey;
  /** The title above the readings. */
  overview: PlainTextKey;
  learningTitle: PlainTextKey;
  learningHint: PlainTextKey;
  /** The title above all groups. */
  controls?: PlainTextKey;
}

interface Props extends DeviceWidgetProps {
  texts: RemoteTexts;
  readings: readonly DeviceMetricTileProps[];
  groups: readonly KeyGroup[];
}

/** Sends the codes of other remotes, which it has learned from them. */
export function LearningRemote({ texts, readings, groups, ...props }: Props) {
  const controller = useConventionalDeviceController(props);
  const { data } = firstChannelOf(controller);
  return (
    <DeviceWidget
      {...props}
      commands={controller}
      active={groups.some(({ keys }) => countLearned(data, keys) > 0)}
      card={() => (
        <DeviceControlGrid
          compact
          fixedColumns
          columns={3}
          gap={6}
          items={readings}
          renderItem={(reading) => <DeviceMetricTile compact {...reading} />}
        />
      )}
    >
      <RemoteDetails {...{ reg: props.reg, controller, texts, readings, groups }} />
    </DeviceWidget>
  );
}

const keepLearning = keepCommander(createRemoteLearning);

type DetailsProps = Pick<Props, 'reg' | 'texts' | 'readings' | 'groups'> & {
  controller: ConventionalDeviceController;
};

/** Lives while the dialog is open: closing it ends the learning and forgets what failed. */
function RemoteDetails({ reg, controller, texts, readings, groups }: DetailsProps) {
  const channel = firstChannelOf(controller);
  const mayTeach = canManageDeviceMechanisms(controller.access);
  const [isTeaching, setIsTeaching] = useState(false);
  const [pressed, setPressed] = useState<RemoteKey | null>(null);
  const teacher = useKeptController(keepLearning, reg);
  const learning = useStore(teacher);
  useEffect(() => teacher.forget, [teacher]);
  // Whoever loses the right is not asked for another key. The learning itself hears of that too.
  if (isTeaching && !mayTeach) turnTo(false);
  function turnTo(teaches: boolean): void {
    setIsTeaching(teaches);
    setPressed(null);
  }
  function press(key: RemoteKey): void {
    setPressed(key);
    if (isTeaching) teacher.expect(key.slot);
    channel.send(remoteCommandPatch(key, isTeaching));
  }
  const [output] = controller.channels;
  const isStop = (key: RemoteKey) =>
    !!output && stopsMovement(reg, output, remoteCommandPatch(key, isTeaching));

  return (
    <DeviceDetails wide online={controller.online}>
      {mayTeach ? (
        <AppSegmented
          accessibilityLabel={i18n.t(texts.tabs)}
          value={isTeaching}
          onChange={(teaches) => {
            turnTo(teaches);
            teacher.forget();
          }}
          disabled={!!channel.pending}
          options={[
            { value: false, label: i18n.t('home.remoteControlsTab'), icon: 'tune' },
            { value: true, label: i18n.t('home.remoteLearningTab'), icon: 'school' },
          ]}
        />
      ) : null}
      {isTeaching ? (
        <LearningPanel phase={learning?.phase} texts={texts} />
      ) : (
        <>
          <SectionTitle>{i18n.t(texts.overview)}</SectionTitle>
          <DeviceControlGrid
            fixedColumns
            columns={3}
            gap={8}
            items={readings}
            renderItem={(reading) => <DeviceMetricTile {...reading} />}
          />
        </>
      )}
      {texts.controls ? <SectionTitle>{i18n.t(texts.controls)}</SectionTitle> : null}
      {groups.map(({ title, isSaid, columns, keys }) => (
        <Fragment key={title}>
          <SectionTitle level={texts.controls ? 4 : 3}>{title}</SectionTitle>
          <DeviceControlGrid
            fixedColumns
            columns={columns}
            gap={8}
            items={keys}
            renderItem={(key) => (
              <KeyTile
                {...{ channel, isTeaching }}
                phase={learning?.slot === key.slot ? learning.phase : undefined}
                remoteKey={key}
                group={isSaid ? title : undefined}
                isStop={isStop(key)}
                wasPressed={key === pressed}
                onPress={() => press(key)}
              />
            )}
          />
        </Fragment>
      ))}
    </DeviceDetails>
  );
}

/** How to teach the remote a key, or how far the device is with the last one. */
function LearningPanel({ phase, texts }: Pick<Props, 'texts'> & Pick<KeyProps, 'phase'>) {
  return (
    <DevicePanel
      icon="school-outline"
      title={i18n.t(phase ? PHASES[phase] : texts.learningTitle)}
      hint={i18n.t(phase === 'listening' ? 'home.remoteListeningHint' : texts.learningHint)}
      tone={phase === 'unheard' ? 'danger' : undefined}
      alert={phase !== undefined}
    />
  );
}

interface KeyProps {
  channel: DeviceChannel;
  remoteKey: RemoteKey;
  group?: string;
  isTeaching: boolean;
  /** Whatever the remote was told before, what it moves can be stopped. */
  isStop: boolean;
  /** How far the device is with learning this very key. */
  phase?: RemoteLearning['phase'];
  wasPressed: boolean;
  onPress: () => void;
}

function KeyTile({
  channel,
  remoteKey,
  group,
  isTeaching,
  isStop,
  phase,
  wasPressed,
  onPress,
}: KeyProps) {
  const { slot, icon } = remoteKey;
  const stateOf = isStop ? channel.freeStateOf : channel.stateOf;
  const { error, ...state } = stateOf((patch) => patch['channel'] === slot);
  const hasCode = isLearned(channel.data, remoteKey);
  const label = i18n.t(remoteKey.label);
  const description = i18n.t(DESCRIPTIONS[isTeaching ? 'learning' : 'sending'][hasCode ? 1 : 0]);
  return (
    <DeviceCommandTile
      {...state}
      pending={state.pending || phase === 'listening'}
      goesOn={isStop || phase === 'listening'}
      error={(wasPressed && error) || phase === 'unheard'}
      label={label}
      description={description}
      accessibilityLabel={group && `${group}, ${label}`}
      icon={icon}
      active={hasCode}
      onPress={onPress}
    />
  );
}

const PHASES = {
  listening: 'soravel.status_learning',
  learned: 'home.irLearned',
  unheard: 'home.remoteUnheard',
} as const satisfies Record<RemoteLearning['phase'], PlainTextKey>;

/** What stands under a button without a code, and under one with a code. */
const DESCRIPTIONS = {
  learning: ['home.irLearn', 'home.irRelearn'],
  sending: ['home.irNotLearned', 'home.irLearned'],
} as const;
