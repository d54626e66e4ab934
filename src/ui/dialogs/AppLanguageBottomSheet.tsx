import { useEffect, useRef, useState, type Ref } from 'react';
import { StyleSheet, View, type PressableInstance } from 'react-native';
import { languageController } from '../../core/language';
import { usePanelIdleBlock, usePanelPolicy } from '../../core/panel/panelContexts';
import { row } from '../../i18n/direction';
import { i18n, type LanguageCode, type PlainTextKey } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../buttons/AppPressable';
import { AppIcon } from '../text/AppIcon';
import { AppText } from '../text/AppText';
import { AppAlert1B } from './alerts';
import { Sheet } from './Sheet';

interface Language {
  code: LanguageCode;
  /** The language's name as its speakers write it. */
  name: string;
  translatedName: PlainTextKey;
  mark: string;
}

const LANGUAGES: readonly Language[] = [
  { code: 'fa', name: 'فارسی', translatedName: 'general.farsi', mark: 'فا' },
  { code: 'en', name: 'English', translatedName: 'general.english', mark: 'En' },
];

interface Props {
  visible: boolean;
  onClose: () => void;
}

export function AppLanguageBottomSheet({ visible, onClose }: Props) {
  const styles = useThemedStyles(makeStyles);
  const { changing, choose } = useLanguageChange(onClose);
  const first = useRef<PressableInstance>(null);
  return (
    <Sheet
      visible={visible}
      onClose={onClose}
      label={i18n.t('auth.selectLanguage')}
      initialFocusRef={first}
    >
      <AppText role="heading" aria-level={2} style={styles.title}>
        {i18n.t('auth.selectLanguage')}
      </AppText>
      <AppText style={styles.hint}>{i18n.t('general.selectLanguageHint')}</AppText>
      <View role="radiogroup" aria-label={i18n.t('auth.selectLanguage')} style={styles.list}>
        {LANGUAGES.map((language, index) => (
          <LanguageRow
            key={language.code}
            ref={index === 0 ? first : undefined}
            language={language}
            busy={changing}
            onPress={() => void choose(language.code)}
          />
        ))}
      </View>
    </Sheet>
  );
}

/** The sheet closes before the change, which ends in a restart of the app. */
function useLanguageChange(onClose: () => void) {
  const panel = usePanelPolicy();
  const busy = useRef(false);
  const mounted = useRef(true);
  const [changing, setChanging] = useState(false);
  usePanelIdleBlock(changing, 'language-change');
  useEffect(() => {
    mounted.current = true;
    return () => {
      mounted.current = false;
    };
  }, []);

  async function choose(code: LanguageCode) {
    if (busy.current) return;
    if (code === i18n.locale) {
      onClose();
      return;
    }
    busy.current = true;
    setChanging(true);
    onClose();
    const change = () => languageController.setLanguage(code);
    try {
      await (panel.enabled && panel.protectedSubmit ? panel.protectedSubmit(change) : change());
    } catch {
      if (mounted.current) {
        AppAlert1B(i18n.t('account.selectLanguage'), i18n.t('general.languageChangeFailed'));
      }
    } finally {
      busy.current = false;
      if (mounted.current) setChanging(false);
    }
  }
  return { changing, choose };
}

interface RowProps {
  language: Language;
  busy: boolean;
  onPress: () => void;
  ref?: Ref<PressableInstance>;
}

function LanguageRow({ language, busy, onPress, ref }: RowProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const current = language.code === i18n.locale;
  return (
    <AppPressable
      ref={ref}
      role="radio"
      accessibilityLabel={language.name}
      accessibilityState={{ checked: current }}
      busy={busy}
      onPress={onPress}
      pressedStyle={current ? undefined : styles.pressed}
      style={[styles.row, current && styles.current]}
    >
      <View aria-hidden style={styles.mark}>
        <AppText style={styles.markText}>{language.mark}</AppText>
      </View>
      <View style={styles.names}>
        <AppText style={styles.name}>{language.name}</AppText>
        <AppText style={styles.hint}>{i18n.t(language.translatedName)}</AppText>
      </View>
      {current ? (
        <AppIcon name="check-circle" size={24} color={theme.accent} />
      ) : (
        <View style={styles.ring} />
      )}
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    title: { fontSize: textSize.title, fontFamily: font.bold },
    hint: { fontSize: textSize.small, color: theme.textSecondary },
    list: { marginTop: space.large, gap: space.small },
    row: {
      minHeight: 64,
      padding: space.small,
      borderWidth: 1,
      borderColor: 'transparent',
      borderRadius: radius.medium,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
    },
    current: { borderColor: theme.accent, backgroundColor: withAlpha(theme.accent, 0x12) },
    pressed: { backgroundColor: theme.divider },
    mark: {
      width: 44,
      height: 44,
      borderRadius: 22,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: withAlpha(theme.textSecondary, 0x22),
    },
    markText: { fontFamily: font.bold },
    names: { flex: 1 },
    name: { fontSize: 16 },
    ring: {
      width: 20,
      height: 20,
      marginHorizontal: 2,
      borderWidth: 1.5,
      borderRadius: 10,
      borderColor: theme.textSecondary,
    },
  });
