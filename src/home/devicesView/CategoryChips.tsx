import { useLayoutEffect, useRef, type ComponentRef } from 'react';
import { Platform, ScrollView, StyleSheet } from 'react-native';
import { isRTL, ltrLayout, row } from '../../i18n/direction';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { space } from '../../theme/measures';
import { AppChip } from '../../ui/buttons/AppChip';
import type { IconName } from '../../ui/text/AppIcon';
import type { Category, CategoryCount } from './deviceRows';

const CHIPS: Readonly<Record<Category, { label: PlainTextKey; icon: IconName }>> = {
  all: { label: 'home.filterAll', icon: 'apps' },
  lights: { label: 'home.filterLights', icon: 'lightbulb' },
  climate: { label: 'home.filterClimate', icon: 'device-thermostat' },
  curtains: { label: 'home.filterCurtains', icon: 'blinds' },
  outlets: { label: 'home.filterOutlets', icon: 'power' },
  other: { label: 'home.filterOther', icon: 'more-horiz' },
};

const isWeb = Platform.OS === 'web';

interface Props {
  counts: readonly CategoryCount[];
  value: Category;
  onChange: (category: Category) => void;
  maxWidth: number;
}

export function CategoryChips({ counts, value, onChange, maxWidth }: Props) {
  const strip = useRef<ComponentRef<typeof ScrollView>>(null);
  // On a phone a strip always begins at its left end; the first chip may stand at the right one.
  const showFirst = () => {
    if (isRTL() && !isWeb) strip.current?.scrollToEnd({ animated: false });
  };
  // Before anything is painted, or the strip would be seen to jump.
  useLayoutEffect(showFirst, []);
  return (
    <ScrollView
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      onContentSizeChange={showFirst}
      style={[styles.strip, { maxWidth }, isWeb && { direction: isRTL() ? 'rtl' : 'ltr' }]}
      contentContainerStyle={[styles.chips, { flexDirection: row() }]}
    >
      {counts.map(({ category, count }) => (
        <AppChip
          key={category}
          label={i18n.t(CHIPS[category].label)}
          icon={CHIPS[category].icon}
          active={category === value}
          badgeCount={category === 'all' ? undefined : count}
          onPress={() => onChange(category)}
        />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  strip: { width: '100%', flexGrow: 0, flexShrink: 0 },
  chips: {
    ...ltrLayout,
    flexGrow: 1,
    gap: space.small,
    paddingVertical: space.small,
    paddingHorizontal: space.medium,
  },
});
