import { useRef, type Ref } from 'react';
import {
  FlatList,
  StyleSheet,
  useWindowDimensions,
  View,
  type PressableInstance,
} from 'react-native';
import { row } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { withAlpha } from '../../../theme/color';
import { space } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { groupProps } from '../../accessibility/groupProps';
import { AppPressable } from '../../buttons/AppPressable';
import { Sheet } from '../../dialogs/Sheet';
import { AppIcon } from '../../text/AppIcon';
import { AppText } from '../../text/AppText';
import type { Country } from '../country';
import { CountryFlag } from './CountryFlag';

interface Props {
  visible: boolean;
  onClose: () => void;
  countries?: readonly Country[];
  selected?: Country;
  onSelect?: (country: Country) => void;
  title?: string;
}

export function AppCountryBottomSheet({
  visible,
  onClose,
  countries = [],
  selected,
  onSelect,
  title = i18n.t('auth.selectCountry'),
}: Props) {
  const styles = useThemedStyles(makeStyles);
  const first = useRef<PressableInstance>(null);
  const maxHeight = useWindowDimensions().height * 0.7;
  return (
    <Sheet
      visible={visible}
      onClose={onClose}
      label={title}
      initialFocusRef={first}
      style={{ maxHeight }}
    >
      <AppText role="heading" aria-level={2} style={styles.heading}>
        {title}
      </AppText>
      <FlatList
        {...groupProps('radiogroup', title)}
        data={countries}
        keyExtractor={(country, index) => String(country.pk ?? index)}
        bounces={false}
        showsVerticalScrollIndicator={false}
        style={styles.list}
        contentContainerStyle={styles.rows}
        renderItem={({ item, index }) => (
          <CountryRow
            ref={index === 0 ? first : undefined}
            country={item}
            selected={item.pk === selected?.pk}
            onPress={() => {
              onSelect?.(item);
              onClose();
            }}
          />
        )}
      />
    </Sheet>
  );
}

interface RowProps {
  country: Country;
  selected: boolean;
  onPress: () => void;
  ref?: Ref<PressableInstance>;
}

function CountryRow({ country, selected, onPress, ref }: RowProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <AppPressable
      ref={ref}
      role="radio"
      accessibilityLabel={country.name}
      accessibilityState={{ selected }}
      onPress={onPress}
      insetFocus
      style={[styles.row, selected && styles.selected]}
      pressedStyle={selected ? undefined : styles.pressed}
    >
      <CountryFlag uri={country.country_pic} size={32} />
      <View style={styles.words}>
        <AppText style={styles.name}>{country.name}</AppText>
        <AppText style={styles.code}>{country.code}</AppText>
      </View>
      {/* Keeps its place free, so that the codes stand in one column. */}
      <View style={styles.check}>
        {selected ? <AppIcon name="check-circle" size={22} color={theme.accent} /> : null}
      </View>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    heading: { marginBottom: space.medium, fontSize: 16, textAlign: 'center' },
    list: { flexGrow: 0 },
    rows: { gap: space.small },
    row: {
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
      padding: 12,
      borderWidth: 1,
      borderRadius: 14,
      borderColor: theme.border,
    },
    selected: { borderColor: theme.accent, backgroundColor: withAlpha(theme.accent, 0x12) },
    pressed: { backgroundColor: theme.divider },
    // The code goes below a name that leaves it no room.
    words: { flex: 1, flexDirection: row(), flexWrap: 'wrap', columnGap: space.medium },
    name: { flexGrow: 1, flexShrink: 1 },
    code: { color: theme.textSecondary, fontSize: 14, writingDirection: 'ltr' },
    check: { width: 22 },
  });
