import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { FamilySummary } from '../../core/model/types';
import { routes } from '../../core/routes';
import { useCanOpen } from '../../core/useCanOpen';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { font, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { FamilyPicture } from '../FamilyPicture';
import { useShownHome } from '../useShownHome';
import { RestartButton } from '../panel/RestartButton';
import { ConnectionStatus } from './ConnectionStatus';
import { HomeFamilySheet } from './HomeFamilySheet';

interface Props {
  /** What the sheet offers. */
  families: readonly FamilySummary[];
  selected: FamilySummary;
  onSelectFamily: (family: FamilySummary) => void;
  onListHomes?: () => void;
  isConnected: boolean;
}

export function HomeHeader({
  families,
  selected,
  onSelectFamily,
  onListHomes,
  isConnected,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  /** Null until the sheet was opened once: a start does not draw it. */
  const [choosing, setChoosing] = useState<boolean | null>(null);
  const { name } = selected;
  const hasChoice = families.length > 1;
  return (
    <View style={styles.header}>
      <View style={styles.home}>
        {hasChoice ? (
          <AppPressable
            accessibilityLabel={name}
            accessibilityHint={i18n.t('home.familyPickerHint')}
            accessibilityState={{ expanded: choosing === true }}
            onPress={() => {
              setChoosing(true);
              onListHomes?.();
            }}
            pressedStyle={styles.pressed}
            style={styles.picker}
          />
        ) : null}
        {/* Beside the button, not in it, so that a screen reader also finds the connection. */}
        <View style={styles.picture}>
          <FamilyPicture family={selected} size={44} />
        </View>
        <View style={styles.texts}>
          <View aria-hidden={hasChoice} style={styles.nameLine}>
            <AppText style={styles.name}>{name}</AppText>
            {hasChoice ? (
              <AppIcon name="expand-more" size={22} color={theme.textSecondary} />
            ) : null}
          </View>
          <ConnectionStatus isConnected={isConnected} />
        </View>
      </View>
      <SettingsButton />
      <RestartButton />
      {choosing === null ? null : (
        <HomeFamilySheet
          visible={choosing}
          onClose={() => setChoosing(false)}
          families={families}
          selected={selected}
          onSelect={(family) => {
            setChoosing(false);
            onSelectFamily(family);
          }}
        />
      )}
    </View>
  );
}

function SettingsButton() {
  const navigation = useNavigation();
  const canOpen = useCanOpen();
  const familyPK = useShownHome((home) => {
    const { edit, delete: mayDelete, leave } = home?.permission ?? {};
    return home && (edit || mayDelete || leave) ? home.pk : null;
  });
  if (familyPK === null || !canOpen(routes.FAMILY_SETTINGS)) return null;
  return (
    <AppIconButton
      name="edit"
      size={22}
      accessibilityLabel={i18n.t('home.familySetting')}
      onPress={() => navigation.navigate(routes.FAMILY_SETTINGS, { familyPK })}
    />
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    header: {
      width: '100%',
      maxWidth: 760,
      paddingHorizontal: space.screen,
      paddingTop: space.large,
      paddingBottom: space.small,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.small,
    },
    home: { flex: 1, flexDirection: row(), alignItems: 'center', gap: space.medium },
    picker: {
      position: 'absolute',
      top: -space.small,
      bottom: -space.small,
      left: -space.small,
      right: -space.small,
      borderRadius: 16,
    },
    pressed: { backgroundColor: theme.divider },
    picture: { pointerEvents: 'none' },
    texts: { flex: 1, pointerEvents: 'none' },
    nameLine: { flexDirection: row(), alignItems: 'center', gap: space.hair },
    name: {
      flexShrink: 1,
      fontSize: textSize.heading,
      lineHeight: 30,
      fontFamily: font.bold,
    },
  });
