import { useEffect, useRef, type ComponentRef } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { sameID } from '../../core/model/records';
import type { ResourceId, Zone } from '../../core/model/types';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { groupProps } from '../../ui/accessibility/groupProps';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';

interface Props {
  zones: readonly Pick<Zone, 'pk' | 'name'>[];
  active: ResourceId;
  onChange: (zonePK: ResourceId) => void;
}

/** The rooms of the home, from which one is chosen. The chosen one stays in the middle. */
export function ZoneTabStrip({ zones, active, onChange }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  const strip = useRef<ComponentRef<typeof ScrollView>>(null);
  const places = useRef(new Map<string, { x: number; width: number }>());
  const width = useRef(0);

  const showActive = (animated: boolean) => {
    const place = places.current.get(String(active));
    if (!place || width.current === 0) return;
    strip.current?.scrollTo({ x: place.x + place.width / 2 - width.current / 2, animated });
  };
  useEffect(() => showActive(true));

  return (
    <ScrollView
      {...groupProps('tablist', i18n.t('accessibility.rooms'))}
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      onLayout={({ nativeEvent }) => {
        width.current = nativeEvent.layout.width;
        showActive(false);
      }}
      onContentSizeChange={() => showActive(false)}
      style={styles.strip}
      contentContainerStyle={styles.tabs}
    >
      {zones.map(({ pk, name }) => {
        const isActive = sameID(pk, active);
        return (
          <AppPressable
            key={pk}
            role="tab"
            accessibilityLabel={name}
            accessibilityState={{ selected: isActive }}
            onLayout={({
              nativeEvent,
            }: {
              nativeEvent: { layout: { x: number; width: number } };
            }) => {
              places.current.set(String(pk), nativeEvent.layout);
            }}
            onPress={() => onChange(pk)}
            style={[
              styles.tab,
              !large && styles.short,
              isActive && { backgroundColor: withAlpha(theme.accent, 0x16) },
            ]}
          >
            <AppText numberOfLines={1} style={[styles.name, isActive && { color: theme.accent }]}>
              {name}
            </AppText>
          </AppPressable>
        );
      })}
    </ScrollView>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    strip: { width: '100%', maxWidth: 760, flexGrow: 0, flexShrink: 0 },
    tabs: {
      flexGrow: 1,
      flexDirection: row(),
      gap: space.small,
      paddingHorizontal: space.screen,
      paddingBottom: space.small,
    },
    // Short enough for several to be in sight, which shows that there are more.
    short: { maxWidth: 180 },
    tab: {
      height: touchSize,
      paddingHorizontal: space.large,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.round,
      backgroundColor: theme.surface,
    },
    name: { fontSize: textSize.note },
  });
