import { useRef, useState } from 'react';
import { StyleSheet, TextInput, View, type TextInputInstance } from 'react-native';
import { alignStart, row, select } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { space, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { getTextStyle } from '../../theme/styles';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { AppIcon } from '../../ui/text/AppIcon';

interface Props {
  value: string;
  onChangeText: (text: string) => void;
  placeholder: string;
}

export function ProductsSearchBar({ value, onChangeText, placeholder }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const input = useRef<TextInputInstance>(null);
  const [focused, setFocused] = useState(false);

  function clear() {
    onChangeText('');
    input.current?.focus();
  }

  return (
    <View style={[styles.bar, focused && styles.focused]}>
      <AppIcon name="magnify" type="MaterialCommunityIcons" size={20} />
      <TextInput
        ref={input}
        role="searchbox"
        aria-label={placeholder}
        value={value}
        onChangeText={onChangeText}
        placeholder={placeholder}
        placeholderTextColor={theme.textSecondary}
        selectionColor={theme.accent}
        enterKeyHint="search"
        autoCorrect={false}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        style={[styles.input, !value && styles.empty]}
      />
      {value ? (
        <AppIconButton
          name="close-circle"
          type="MaterialCommunityIcons"
          size={18}
          color={theme.textSecondary}
          accessibilityLabel={i18n.t('accessibility.clearSearch')}
          onPress={clear}
        />
      ) : null}
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    bar: {
      width: '100%',
      maxWidth: 560,
      alignSelf: alignStart(),
      minHeight: touchSize + 4,
      paddingHorizontal: space.medium,
      borderWidth: 1,
      borderRadius: 14,
      borderColor: theme.border,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.small,
      backgroundColor: theme.surface,
    },
    focused: { borderColor: theme.accent, boxShadow: `0 0 0 1px ${theme.accent}` },
    // The hint runs as the language does.
    empty: { writingDirection: select('rtl', 'ltr') },
    input: {
      ...getTextStyle(theme),
      flex: 1,
      // A browser gives inputs a least width of their own.
      minWidth: 0,
      minHeight: touchSize,
      paddingVertical: space.small,
      paddingHorizontal: 0,
      fontSize: 14,
      // The frame shows the focus; a browser would draw a second one inside it.
      outlineStyle: 'solid',
      outlineWidth: 0,
    },
  });
