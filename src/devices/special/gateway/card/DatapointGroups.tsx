import { memo, startTransition, useEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { row, textStart } from '../../../../i18n/direction';
import { i18n } from '../../../../i18n/i18n';
import { font, space, textSize } from '../../../../theme/measures';
import { AutoDirectionText } from '../../../../ui/text/AutoDirectionText';
import type { GatewayController } from '../controller/createGatewayController';
import type { GatewayWrites } from '../controller/createGatewayWrites';
import {
  type DatapointTileProps,
  ModbusGatewayPointWidget,
} from '../datapoint/ModbusGatewayPointWidget';
import type { TileSituation } from '../datapoint/pointPresentation';
import type { ModbusDatapoint } from '../model/datapoint';
import { groupModbusGatewayPoints, modbusGatewayIdentityKey } from '../model/points';

interface Props {
  points: readonly ModbusDatapoint[];
  /** The others stay where they are, unseen, with all that was entered in them. */
  shown: ReadonlySet<ModbusDatapoint>;
  columns: number;
  situation: TileSituation;
  writes: GatewayWrites;
  controller: GatewayController;
}

/** All datapoints in their groups. */
export function DatapointGroups({ points, shown, columns, situation, writes, controller }: Props) {
  const groups = useMemo(() => groupModbusGatewayPoints(points), [points]);
  const count = useGrowingCount(points.length);
  const drawn = new Set(groups.flatMap(([, members]) => members).slice(0, count));
  return groups.map(([group, members]) => (
    <View key={group} style={members.some((point) => shown.has(point)) ? null : styles.hidden}>
      <AutoDirectionText
        role="heading"
        aria-level={3}
        style={[styles.group, { textAlign: textStart() }]}
      >
        {group || i18n.t('modbusGateway.generalGroup')}
      </AutoDirectionText>
      <View style={[styles.row, { flexDirection: row() }]}>
        {members
          .filter((point) => drawn.has(point))
          .map((point) => {
            const key = modbusGatewayIdentityKey(point);
            return (
              <Slot
                key={`${key} ${point.revision}`}
                {...{ point, situation, controller }}
                isShown={shown.has(point)}
                columns={point.size === 'large' ? 1 : columns}
                pending={writes.operations[key]}
                result={writes.results[key]}
              />
            );
          })}
      </View>
    </View>
  ));
}

interface SlotProps extends DatapointTileProps {
  isShown: boolean;
  /** How many tiles its row has. */
  columns: number;
}

/** The place of a tile. Hundreds of them stay as they are while one value changes. */
const Slot = memo(function Slot({ isShown, columns, ...tile }: SlotProps) {
  return (
    <View style={[styles.slot, { width: `${100 / columns}%` }, !isShown && styles.hidden]}>
      <ModbusGatewayPointWidget {...tile} />
    </View>
  );
});

/** Tiles that are drawn at once, and in each later step. */
const FIRST = 12;
const MORE = 24;

/** The first tiles are on the screen before the last ones are made: a plant may have hundreds. */
function useGrowingCount(total: number): number {
  const [count, setCount] = useState(FIRST);
  useEffect(() => {
    if (count < total) startTransition(() => setCount(count + MORE));
  }, [count, total]);
  return count;
}

const styles = StyleSheet.create({
  hidden: { display: 'none' },
  group: {
    marginTop: space.medium,
    marginBottom: space.tiny,
    fontFamily: font.bold,
    fontSize: textSize.title,
  },
  row: { marginHorizontal: -space.tiny, flexWrap: 'wrap' },
  slot: { padding: space.tiny },
});
