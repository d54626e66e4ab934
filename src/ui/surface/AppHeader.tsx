import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { alignStart, marginEnd, marginStart, row, select } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { columnWidth, font, space, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { usePageTitle } from '../accessibility/usePageTitle';
import { AppPressable } from '../buttons/AppPressable';
import { AppIcon } from '../text/AppIcon';
import { AppText } from '../text/AppText';
import { useLargeText } from '../text/useLargeText';

/** The glyph of an icon button, not the area that takes its press, stands on the margin. */
const ICON_INSET = 10;

interface Props {
  title?: string;
  subtitle?: string | null;
  back?: boolean;
  backDisabled?: boolean;
  /** In place of the one step back in the navigation. */
  onBackPress?: () => void;
  right?: ReactNode;
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
}

export function AppHeader({
  title,
  subtitle,
  back = false,
  backDisabled = false,
  onBackPress,
  right,
  children,
  style,
}: Props) {
  const styles = useThemedStyles(makeStyles);
  const heading = usePageTitle(title);
  // Large text leaves no room for a long word between two buttons.
  const isBelow = useLargeText() && right !== undefined && back;
  const titles = (
    <View style={[styles.titles, back && !isBelow && styles.afterBack]}>
      <AppText {...heading} role="heading" aria-level={1} style={styles.title}>
        {title}
      </AppText>
      {subtitle ? <AppText style={styles.subtitle}>{subtitle}</AppText> : null}
    </View>
  );
  return (
    <View style={[styles.header, style]}>
      <View style={styles.row}>
        {back ? <BackButton from={title} disabled={backDisabled} onPress={onBackPress} /> : null}
        {isBelow ? <View style={styles.titles} /> : titles}
        {right ? <View style={styles.actions}>{right}</View> : null}
      </View>
      {isBelow ? <View style={styles.row}>{titles}</View> : null}
      {children ? <View style={styles.below}>{children}</View> : null}
    </View>
  );
}

interface BackButtonProps {
  /** The step that the button leaves, where a screen has several under one header. */
  from?: string;
  disabled: boolean;
  onPress?: () => void;
}

function BackButton({ from, disabled, onPress }: BackButtonProps) {
  const { theme } = useActiveTheme();
  const navigation = useNavigation();
  return (
    <AppPressable
      accessibilityLabel={i18n.t('public.back')}
      purpose={from}
      hitSlop={12}
      disabled={disabled}
      onPress={onPress ?? (() => navigation.goBack())}
      style={[backButton.target, disabled && backButton.disabled, marginStart(-ICON_INSET)]}
    >
      <AppIcon name={select('arrow-forward', 'arrow-back')} size={24} color={theme.textPrimary} />
    </AppPressable>
  );
}

const backButton = StyleSheet.create({
  target: {
    width: touchSize,
    height: touchSize,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  disabled: { opacity: 0.4 },
});

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    header: {
      width: '100%',
      // In line with the column below it.
      maxWidth: columnWidth + 2 * space.screen,
      alignSelf: 'center',
      paddingHorizontal: space.screen,
      paddingTop: space.huge,
      paddingBottom: space.medium,
    },
    row: { flexDirection: row(), alignItems: 'center', minHeight: touchSize },
    titles: { flex: 1 },
    afterBack: marginStart(space.small),
    title: { fontSize: 18, lineHeight: 28, fontFamily: font.bold },
    subtitle: { marginTop: 2, fontSize: 12, lineHeight: 18, color: theme.textSecondary },
    actions: { flexDirection: row(), ...marginStart(space.small), ...marginEnd(-ICON_INSET) },
    below: { marginTop: space.small, alignItems: alignStart() },
  });
