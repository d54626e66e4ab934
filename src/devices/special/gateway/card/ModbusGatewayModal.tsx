import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useStore } from '../../../../core/shapes/useStore';
import { countText } from '../../../../i18n/countText';
import { row, textStart } from '../../../../i18n/direction';
import { i18n, type PlainTextKey } from '../../../../i18n/i18n';
import { withAlpha } from '../../../../theme/color';
import { font, radius, space, textSize } from '../../../../theme/measures';
import type { Theme } from '../../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../../theme/ThemeProvider';
import { AppButton } from '../../../../ui/buttons/AppButton';
import { AppSegmented } from '../../../../ui/buttons/AppSegmented';
import { AppIcon, type IconName } from '../../../../ui/text/AppIcon';
import { AppText } from '../../../../ui/text/AppText';
import { AutoDirectionTextInput } from '../../../../ui/text/AutoDirectionTextInput';
import type { GatewayController } from '../controller/createGatewayController';
import type { GatewayState } from '../controller/gatewayState';
import type { TileSituation } from '../datapoint/pointPresentation';
import { AttentionList } from './AttentionList';
import { DatapointGroups } from './DatapointGroups';
import { GatewayCounters } from './GatewayCounters';
import { filterGatewayPoints, type GatewayCounts, gatewaySyncMessage } from './gatewayView';

/** What is looked for in the list. It outlives the dialog. */
export interface DatapointFilter {
  readonly query: string;
  readonly commandableOnly: boolean;
}

interface Props {
  state: GatewayState;
  controller: GatewayController;
  isConnected: boolean;
  situation: TileSituation;
  counts: GatewayCounts;
  filter: DatapointFilter;
  setFilter: (filter: DatapointFilter) => void;
}

/** Widest window that is reckoned with before the dialog has been measured. */
const WIDEST = 1280;
/** Height of the window from which the counters may stay above the list. */
const TALL = 600;

/** Everything that a gateway tells, and the way to command it. */
export function ModbusGatewayModal(props: Props) {
  const { state, counts, isConnected, controller, situation } = props;
  const window = useWindowDimensions();
  const [measured, setMeasured] = useState<number | null>(null);
  const width = (measured ?? Math.min(window.width, WIDEST)) / Math.max(1, window.fontScale);
  const isEmpty = state.points.length === 0;
  const commandable = state.points.filter((point) => point.commandable).length;
  const sync = (
    <SyncButton
      isBusy={state.inventory.phase === 'checking'}
      disabled={!isConnected}
      onPress={() => void controller.syncState()}
    />
  );
  const summary = (
    <View style={layout.summary}>
      {isEmpty ? null : <Toolbar count={situation.barrier ? null : commandable}>{sync}</Toolbar>}
      <GatewayCounters columns={width < 600 ? 2 : 4} {...counts} />
    </View>
  );
  const staysAbove = isEmpty || window.height >= TALL;
  return (
    <View
      style={layout.content}
      onLayout={({ nativeEvent }) => setMeasured(nativeEvent.layout.width)}
    >
      {staysAbove ? summary : null}
      {isEmpty ? (
        <NoDatapoints state={state} isConnected={isConnected}>
          {sync}
        </NoDatapoints>
      ) : (
        <DatapointList {...props} columns={Math.min(3, Math.max(1, Math.floor(width / 360)))}>
          {staysAbove ? null : summary}
        </DatapointList>
      )}
    </View>
  );
}

/** Whoever may only look is not told what others can control. */
function Toolbar({ count, children }: { count: number | null; children: ReactNode }) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.toolbar}>
      <AppText style={styles.note}>
        {count === null ? '' : countText('modbusGateway.controlsCount', count)}
      </AppText>
      {children}
    </View>
  );
}

function SyncButton({
  isBusy,
  disabled,
  onPress,
}: {
  isBusy: boolean;
  disabled: boolean;
  onPress: () => void;
}) {
  return (
    <AppButton
      title={i18n.t('modbusGateway.syncNow')}
      textSize={textSize.small}
      loading={isBusy}
      disabled={disabled}
      onPress={onPress}
      style={layout.sync}
    />
  );
}

function DatapointList({
  state,
  controller,
  isConnected,
  situation,
  filter,
  setFilter,
  columns,
  children,
}: Props & { columns: number; children: ReactNode }) {
  const styles = useThemedStyles(makeStyles);
  const { query, commandableOnly } = filter;
  const writes = useStore(controller.writes);
  const shown = new Set(filterGatewayPoints(state.points, query, commandableOnly));
  return (
    <ScrollView keyboardShouldPersistTaps="handled" style={layout.list}>
      {children}
      <AttentionList
        points={state.points}
        onPress={(title) => setFilter({ query: title, commandableOnly: false })}
      />
      <Banner
        message={i18n.t(gatewaySyncMessage(state, isConnected))}
        isWarning={!isConnected || !state.synchronized || state.malformed}
      />
      <AutoDirectionTextInput
        iconName="search"
        placeholder={i18n.t('modbusGateway.searchDatapoints')}
        autoCapitalize="none"
        value={query}
        onChangeText={(text) => setFilter({ ...filter, query: text })}
      />
      <AppSegmented
        accessibilityLabel={i18n.t('modbusGateway.filterAll')}
        value={commandableOnly}
        onChange={(only) => setFilter({ ...filter, commandableOnly: only })}
        options={[
          { value: false, label: i18n.t('modbusGateway.filterAll') },
          { value: true, label: i18n.t('modbusGateway.filterControls') },
        ]}
      />
      {situation.barrier ? null : (
        <AppText style={[styles.note, styles.hint]}>{i18n.t('modbusGateway.controlHint')}</AppText>
      )}
      {shown.size === 0 ? (
        <AppText style={styles.nothing}>{i18n.t('modbusGateway.noMatches')}</AppText>
      ) : null}
      <DatapointGroups
        {...{ points: state.points, shown, columns, situation, writes, controller }}
      />
    </ScrollView>
  );
}

function Banner({ message, isWarning }: { message: string; isWarning: boolean }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const color = isWarning ? theme.warning : theme.textSecondary;
  return (
    <View
      role="status"
      aria-live="polite"
      style={[styles.banner, { backgroundColor: withAlpha(color, 0x14) }]}
    >
      <AppIcon
        name={isWarning ? 'alert-outline' : 'information-outline'}
        type="MaterialCommunityIcons"
        size={18}
        color={color}
      />
      <AppText style={[styles.note, layout.grow]}>{message}</AppText>
    </View>
  );
}

interface Emptiness {
  icon: IconName;
  color: string;
  title: PlainTextKey;
  message: PlainTextKey;
}

/** There is nothing to show: because the gateway has nothing, or because nobody knows yet. */
function NoDatapoints({
  state,
  isConnected,
  children,
}: {
  state: GatewayState;
  isConnected: boolean;
  children: ReactNode;
}) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { icon, color, title, message } = emptinessOf(state, isConnected, theme);
  return (
    <View role="status" aria-live="polite" style={layout.empty}>
      <View style={[styles.emptyIcon, { backgroundColor: withAlpha(color, 0x14) }]}>
        <AppIcon name={icon} type="MaterialCommunityIcons" size={32} color={color} />
      </View>
      <AppText style={styles.emptyTitle}>{i18n.t(title)}</AppText>
      <AppText style={[styles.note, styles.centred]}>{i18n.t(message)}</AppText>
      {children}
    </View>
  );
}

function emptinessOf(state: GatewayState, isConnected: boolean, theme: Readonly<Theme>): Emptiness {
  const { synchronized, malformed, inventory, status } = state;
  if (!synchronized || malformed) {
    const isLoading = status.received && (status.enabledChannels ?? 0) > 0;
    return {
      icon: 'sync-alert',
      color: theme.warningText,
      title: isLoading ? 'modbusGateway.loadingDatapoints' : 'modbusGateway.syncRequired',
      message: gatewaySyncMessage(state, isConnected),
    };
  }
  const isCloud = inventory.basis === 'cloud';
  return {
    icon: 'database-off-outline',
    color: theme.textSecondary,
    title: isCloud ? 'modbusGateway.cloudEmpty' : 'modbusGateway.noDatapoints',
    message: isCloud ? 'modbusGateway.syncCloud' : 'modbusGateway.noDatapointsDescription',
  };
}

const layout = StyleSheet.create({
  content: { flex: 1, gap: space.medium },
  summary: { gap: space.small },
  sync: { width: 'auto', minWidth: 150, marginVertical: 0 },
  list: { flex: 1 },
  grow: { flex: 1 },
  empty: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.medium,
    padding: space.large,
  },
});

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    toolbar: {
      flexDirection: row(),
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: space.small,
    },
    note: {
      flexShrink: 1,
      fontSize: textSize.small,
      color: theme.textSecondary,
      textAlign: textStart(),
    },
    hint: { marginVertical: space.small },
    nothing: { padding: space.huge, textAlign: 'center' },
    banner: {
      padding: space.medium,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.small,
      borderRadius: radius.medium,
    },
    emptyIcon: { padding: space.large, borderRadius: radius.large },
    emptyTitle: { fontFamily: font.bold, textAlign: 'center' },
    centred: { maxWidth: 420, textAlign: 'center' },
  });
