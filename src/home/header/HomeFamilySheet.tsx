import { useRef, type Ref } from 'react';
import {
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
  type PressableInstance,
} from 'react-native';
import type { FamilySummary } from '../../core/model/types';
import { isSameFamily } from '../../core/selection/selection';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { font, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { groupProps } from '../../ui/accessibility/groupProps';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { Sheet } from '../../ui/dialogs/Sheet';
import { GlassView } from '../../ui/surface/GlassView';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { CREATE_HOME_PK } from '../createHomes';
import { FamilyPicture } from '../FamilyPicture';

interface Props {
  visible: boolean;
  onClose: () => void;
  families: readonly FamilySummary[];
  selected: FamilySummary | null;
  onSelect: (family: FamilySummary) => void;
}

export function HomeFamilySheet({ visible, onClose, families, selected, onSelect }: Props) {
  const styles = useThemedStyles(makeStyles);
  const { height } = useWindowDimensions();
  const initialFocusRef = useRef<PressableInstance>(null);
  const homes = families
    .filter(({ pk }) => pk !== CREATE_HOME_PK)
    // The list may be older than what is known of the home on the screen.
    .map((home) => (selected && isSameFamily(home, selected) ? selected : home));
  const creation = families.find(({ pk }) => pk === CREATE_HOME_PK);
  const initial = homes.find((home) => isSameFamily(home, selected)) ?? homes[0] ?? creation;
  return (
    <Sheet
      bare
      docked
      visible={visible}
      onClose={onClose}
      label={i18n.t('home.home')}
      initialFocusRef={initialFocusRef}
      maxWidth={720}
      style={styles.sheet}
    >
      <GlassView strong radius={14} style={styles.panel}>
        <View style={styles.handle} />
        <AppText role="heading" aria-level={2} style={styles.title}>
          {i18n.t('home.home')}
        </AppText>
        <ScrollView
          {...groupProps('radiogroup', i18n.t('home.home'))}
          style={[styles.list, { maxHeight: 0.66 * height }]}
        >
          {homes.map((home, position) => (
            <FamilyRow
              key={home.pk}
              ref={home === initial ? initialFocusRef : undefined}
              item={home}
              isSelected={isSameFamily(home, selected)}
              isDivided={position > 0}
              onPress={onSelect}
            />
          ))}
        </ScrollView>
        {creation ? (
          <FamilyRow
            ref={creation === initial ? initialFocusRef : undefined}
            item={creation}
            isDivided
            onPress={onSelect}
          />
        ) : null}
      </GlassView>
    </Sheet>
  );
}

interface RowProps {
  item: FamilySummary;
  /** Absent on the entry that makes a home. */
  isSelected?: boolean;
  isDivided: boolean;
  onPress: (item: FamilySummary) => void;
  ref?: Ref<PressableInstance>;
}

function FamilyRow({ item, isSelected, isDivided, onPress, ref }: RowProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const isHome = isSelected !== undefined;
  return (
    <AppPressable
      ref={ref}
      role={isHome ? 'radio' : 'button'}
      accessibilityLabel={item.name}
      accessibilityState={isHome ? { checked: isSelected } : undefined}
      onPress={() => onPress(item)}
      insetFocus
      pressedStyle={styles.pressed}
      style={[styles.row, isDivided && styles.divided]}
    >
      {isHome ? (
        <FamilyPicture family={item} size={36} />
      ) : (
        <View style={styles.add}>
          <AppIcon name="add" size={24} color={theme.accent} />
        </View>
      )}
      <AppText style={[styles.name, isSelected && styles.selected, !isHome && styles.create]}>
        {item.name}
      </AppText>
      {isSelected ? <AppIcon name="check" size={22} color={theme.accent} /> : null}
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    sheet: { flexShrink: 1, paddingHorizontal: space.small },
    panel: { flexShrink: 1, paddingBottom: space.small },
    handle: {
      width: 40,
      height: 4,
      marginTop: space.small,
      borderRadius: 2,
      alignSelf: 'center',
      backgroundColor: withAlpha(theme.textSecondary, 0x55),
    },
    title: {
      paddingHorizontal: space.large,
      paddingVertical: space.medium,
      fontSize: textSize.title,
      lineHeight: 26,
      fontFamily: font.bold,
    },
    list: { flexGrow: 0, flexShrink: 1 },
    row: {
      minHeight: 56,
      paddingHorizontal: space.large,
      paddingVertical: space.small,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
    },
    divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.border },
    pressed: { backgroundColor: theme.divider },
    add: { width: 36, alignItems: 'center' },
    // A long word wraps instead of pushing out what stands beside it.
    name: { flex: 1, minWidth: 0, fontSize: textSize.body, lineHeight: 24 },
    selected: { fontFamily: font.bold },
    create: { color: theme.accent },
  });
