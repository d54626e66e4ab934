import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { row } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { space, touchSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useThemedStyles } from '../../../theme/ThemeProvider';
import { AppPressable } from '../../buttons/AppPressable';
import { AppIcon } from '../../text/AppIcon';
import { AppText } from '../../text/AppText';
import { useLargeText } from '../../text/useLargeText';
import { AppCountryBottomSheet } from './AppCountryBottomSheet';
import { AppTextInput, type AppTextInputProps } from './AppTextInput';
import type { Country } from '../country';
import { CountryFlag } from './CountryFlag';

export interface AppPhoneInputProps extends Omit<AppTextInputProps, 'wideAccessory'> {
  countries?: readonly Country[];
  country?: Country;
  onCountryChange?: (country: Country) => void;
}

/** The country can be changed where there is more than one. */
export function AppPhoneInput({
  countries = [],
  country,
  onCountryChange,
  ...rest
}: AppPhoneInputProps) {
  const [choosing, setChoosing] = useState(false);
  const selectable = countries.length > 1;
  return (
    <>
      <AppTextInput
        keyboardType="number-pad"
        autoComplete="tel-national"
        {...rest}
        wideAccessory={
          <CountryButton
            country={country}
            selectable={selectable}
            expanded={choosing}
            onPress={() => setChoosing(true)}
          />
        }
      />
      {selectable ? (
        <AppCountryBottomSheet
          visible={choosing}
          onClose={() => setChoosing(false)}
          countries={countries}
          selected={country}
          onSelect={onCountryChange}
        />
      ) : null}
    </>
  );
}

interface CountryButtonProps {
  country: Country | undefined;
  selectable: boolean;
  expanded: boolean;
  onPress: () => void;
}

function CountryButton({ country, selectable, expanded, onPress }: CountryButtonProps) {
  const styles = useThemedStyles(makeStyles);
  const below = useLargeText();
  return (
    <View style={below ? undefined : styles.beside}>
      <View style={below ? styles.lineAbove : styles.lineBefore} />
      <AppPressable
        accessibilityLabel={`${i18n.t('auth.selectCountry')} ${country?.code ?? ''}`.trim()}
        accessibilityHint={country?.name}
        accessibilityState={{ expanded }}
        aria-valuetext={country?.name}
        disabled={!selectable}
        onPress={onPress}
        insetFocus
        style={styles.button}
        pressedStyle={styles.pressed}
      >
        <CountryFlag uri={country?.country_pic} size={26} />
        <AppText style={styles.code}>{country?.code}</AppText>
        {selectable ? <AppIcon name="keyboard-arrow-down" size={18} /> : null}
      </AppPressable>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    beside: { flexDirection: row(), alignItems: 'center' },
    lineBefore: { width: 1, height: 28, backgroundColor: theme.divider },
    lineAbove: { height: 1, backgroundColor: theme.divider },
    button: {
      flexDirection: row(),
      alignItems: 'center',
      gap: 6,
      minHeight: touchSize,
      paddingHorizontal: space.medium,
      borderRadius: 9,
    },
    pressed: { backgroundColor: theme.divider },
    // The plus sign stands before the number in both languages.
    code: { color: theme.accent, writingDirection: 'ltr' },
  });
