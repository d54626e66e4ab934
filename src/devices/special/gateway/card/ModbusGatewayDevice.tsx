import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { row } from '../../../../i18n/direction';
import { i18n, type PlainTextKey } from '../../../../i18n/i18n';
import { space, textSize } from '../../../../theme/measures';
import type { Theme } from '../../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../../theme/ThemeProvider';
import { AppIcon } from '../../../../ui/text/AppIcon';
import { AppText } from '../../../../ui/text/AppText';
import { deviceStatusKey } from '../../../card/DeviceCardHeader';
import { DeviceWidget } from '../../../card/DeviceWidget';
import type { DeviceWidgetProps } from '../../../host/deviceWidgetProps';
import { isGatewayLocked } from '../controller/gatewayState';
import { useModbusGatewayController } from '../controller/useModbusGatewayController';
import { GatewayCounters } from './GatewayCounters';
import { gatewayCounts, gatewayMetrics } from './gatewayView';
import { type DatapointFilter, ModbusGatewayModal } from './ModbusGatewayModal';

/** Its tiles say how their commands stand; the card has nothing to add. */
const NO_COMMANDS = { pending: {}, errors: {} };

/** A gateway to the machines of a house: how many of their values are well, and all of them behind. */
export function ModbusGatewayDevice(props: DeviceWidgetProps) {
  const { reg } = props;
  const { controller, state, isConnected, barrier } = useModbusGatewayController(reg);
  const [filter, setFilter] = useState<DatapointFilter>({ query: '', commandableOnly: false });
  const counts = gatewayCounts(state);
  const deviceOnline = !!reg.device.is_online;
  const locked = isGatewayLocked(reg);
  const transportReady = isConnected && state.synchronized && !state.malformed;
  const situation = useMemo(
    () => ({ deviceOnline, locked, transportReady, barrier }),
    [deviceOnline, locked, transportReady, barrier],
  );
  const isViewer = barrier === 'access.view';
  const connection = deviceStatusKey({
    isOnline: deviceOnline,
    bridged: reg.device.bridged_by != null,
  });
  const [enabled, online] = gatewayMetrics(counts);
  const subtitle = i18n.t('modbusGateway.gatewayDetailSummary', {
    connection: i18n.t(deviceOnline && isViewer ? 'access.view' : connection),
    online: online?.value ?? '',
    enabled: enabled?.value ?? '',
  });
  return (
    <DeviceWidget
      {...props}
      wide
      fill
      scrollable={false}
      commands={NO_COMMANDS}
      active={state.summary.online > 0}
      subtitle={subtitle}
      card={() => (
        <>
          <GatewayCounters columns={4} {...counts} />
          <Hint text={isViewer ? 'modbusGateway.viewDatapoints' : 'modbusGateway.openDatapoints'} />
        </>
      )}
    >
      <ModbusGatewayModal
        {...{ state, counts, controller, isConnected, situation, filter, setFilter }}
      />
    </DeviceWidget>
  );
}

function Hint({ text }: { text: PlainTextKey }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.hint}>
      <AppIcon name="tune-variant" type="MaterialCommunityIcons" size={16} color={theme.accent} />
      <AppText style={styles.hintText}>{i18n.t(text)}</AppText>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    hint: {
      marginTop: space.small,
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.tiny,
      pointerEvents: 'none',
    },
    hintText: { fontSize: textSize.small, color: theme.accent },
  });
