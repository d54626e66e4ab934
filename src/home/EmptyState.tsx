import { ScrollView, StyleSheet } from 'react-native';
import { space, textSize } from '../theme/measures';
import { useActiveTheme } from '../theme/ThemeProvider';
import { AppButton } from '../ui/buttons/AppButton';
import { AppIcon, type IconName } from '../ui/text/AppIcon';
import { AppText } from '../ui/text/AppText';

interface Props {
  icon: IconName;
  title: string;
  /** What can be done about it, if anything. */
  ctaLabel?: string;
  onPress?: () => void;
}

export function EmptyState({ icon, title, ctaLabel, onPress }: Props) {
  const { theme } = useActiveTheme();
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.place}>
      <AppIcon name={icon} size={56} color={theme.textSecondary} />
      <AppText role="heading" aria-level={1} style={styles.title}>
        {title}
      </AppText>
      {ctaLabel && onPress ? (
        <AppButton title={ctaLabel} textSize={textSize.body} onPress={onPress} style={styles.cta} />
      ) : null}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { width: '100%', maxWidth: 440 },
  place: {
    flexGrow: 1,
    padding: space.huge,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { marginTop: space.medium, fontSize: textSize.title, lineHeight: 28, textAlign: 'center' },
  cta: { marginTop: space.large },
});
