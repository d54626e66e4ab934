import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { row } from '../../../../i18n/direction';
import { i18n } from '../../../../i18n/i18n';
import { joinParts } from '../../../../i18n/joinParts';
import { withAlpha } from '../../../../theme/color';
import { radius, space, textSize, touchSize } from '../../../../theme/measures';
import { useActiveTheme } from '../../../../theme/ThemeProvider';
import { AppPressable } from '../../../../ui/buttons/AppPressable';
import { AppIcon } from '../../../../ui/text/AppIcon';
import { AppText } from '../../../../ui/text/AppText';
import type { ModbusDatapoint } from '../model/datapoint';
import { modbusGatewayIdentityKey } from '../model/points';
import { type Attention, pointsOfConcern } from './gatewayView';

/** More would push the list out of sight; the counters tell how many there are. */
const MOST = 4;

interface Props {
  points: readonly ModbusDatapoint[];
  /** Gets the title of the datapoint. */
  onPress: (title: string) => void;
}

/** Names what is wrong in the plant, so that nobody has to look for it among hundreds of values. */
export function AttentionList({ points, onPress }: Props) {
  const concerns = pointsOfConcern(points).slice(0, MOST);
  if (concerns.length === 0) return null;
  return (
    <View style={[styles.list, { flexDirection: row() }]}>
      {concerns.map(({ point, reasonKey, tone }) => (
        <Concern
          key={modbusGatewayIdentityKey(point)}
          title={point.title}
          {...{ reasonKey, tone, onPress }}
        />
      ))}
    </View>
  );
}

interface ConcernProps extends Pick<Attention, 'reasonKey' | 'tone'>, Pick<Props, 'onPress'> {
  title: string;
}

const Concern = memo(function Concern({ title, reasonKey, tone, onPress }: ConcernProps) {
  const { theme } = useActiveTheme();
  const text = joinParts(title, i18n.t(reasonKey));
  return (
    <AppPressable
      accessibilityLabel={text}
      onPress={() => onPress(title)}
      style={[
        styles.entry,
        { flexDirection: row(), backgroundColor: withAlpha(theme[tone], 0x1f) },
      ]}
    >
      <AppIcon
        name="alert-circle-outline"
        type="MaterialCommunityIcons"
        size={18}
        color={theme[tone]}
      />
      <AppText style={styles.text}>{text}</AppText>
    </AppPressable>
  );
});

const styles = StyleSheet.create({
  list: { marginBottom: space.small, flexWrap: 'wrap', gap: space.small },
  entry: {
    minHeight: touchSize,
    maxWidth: '100%',
    paddingHorizontal: space.medium,
    alignItems: 'center',
    gap: space.small,
    borderRadius: radius.medium,
  },
  text: { flexShrink: 1, fontSize: textSize.note },
});
