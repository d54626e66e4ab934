import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useDeviceAccess } from '../../core/family/useLiveHome';
import { textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { font, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppText } from '../../ui/text/AppText';
import { useSurroundingDevice } from '../host/DeviceContext';

interface Props {
  online: boolean;
  /** For many controls side by side. */
  wide?: boolean;
  children: ReactNode;
}

/** What the dialog of a device shows, from the top to the bottom. */
export function DeviceDetails({ online, wide = false, children }: Props) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={[styles.content, wide && styles.wide]}>
      {children}
      {online ? null : <OfflineHint />}
    </View>
  );
}

/** Why the controls of an offline device cannot be pressed. Some people could not press them anyway. */
function OfflineHint() {
  const styles = useThemedStyles(makeStyles);
  const { canUse } = useDeviceAccess(useSurroundingDevice() ?? '');
  return (
    <AppText style={styles.hint}>
      {i18n.t(canUse ? 'home.deviceOfflineHint' : 'access.view')}
    </AppText>
  );
}

interface TitleProps {
  /** 4 below a section of its own. */
  level?: 3 | 4;
  children: string;
}

export function SectionTitle({ level = 3, children }: TitleProps) {
  const styles = useThemedStyles(makeStyles);
  return (
    <AppText role="heading" aria-level={level} style={[styles.title, level === 4 && styles.minor]}>
      {children}
    </AppText>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    content: { width: '100%', maxWidth: 620, gap: space.medium },
    wide: { maxWidth: 680 },
    title: { fontFamily: font.bold, fontSize: textSize.body, textAlign: textStart() },
    minor: { fontSize: textSize.small, color: theme.textSecondary },
    hint: { fontSize: textSize.small, color: theme.textSecondary, textAlign: 'center' },
  });
