import { StyleSheet, View, type DimensionValue } from 'react-native';
import { marginEnd, marginStart, row } from '../../i18n/direction';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppSwitch } from '../buttons/AppSwitch';
import { AppIcon, type IconName } from '../text/AppIcon';
import { AppText } from '../text/AppText';
import { useLargeText } from '../text/useLargeText';
import { FieldMessage } from './FieldMessage';
import { useFormField } from './formContext';

interface Props {
  title: string;
  name: string;
  iconName?: IconName;
  width?: DimensionValue;
  onChange?: (next: boolean) => void;
}

export function AppSwitchField({ title, name, iconName, width = '100%', onChange }: Props) {
  const styles = useThemedStyles(makeStyles);
  const icon = useLargeText() ? undefined : iconName;
  const { value, setValue, error, showError } = useFormField(name);
  return (
    <>
      <View style={[styles.row, { width }]}>
        {icon ? (
          <View style={styles.icon}>
            <AppIcon name={icon} size={20} />
          </View>
        ) : null}
        <AppText aria-hidden style={[styles.title, !icon && styles.titleAtEdge]}>
          {title}
        </AppText>
        <AppSwitch
          value={Boolean(value)}
          accessibilityLabel={title}
          style={styles.control}
          onPress={(next) => {
            setValue(next);
            onChange?.(next);
          }}
        />
      </View>
      <FieldMessage error={error} visible={showError} />
    </>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    row: {
      flexDirection: row(),
      alignItems: 'center',
      marginVertical: 10,
      // In line with the icons and words of text fields, which stand inside a border.
      paddingHorizontal: 1,
      borderRadius: 10,
      backgroundColor: theme.surface,
    },
    icon: { marginHorizontal: 10 },
    title: { flex: 1, paddingVertical: 15, ...marginEnd(10) },
    titleAtEdge: marginStart(16),
    control: marginEnd(10),
  });
