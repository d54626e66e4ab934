import { useRef, useState, type Ref } from 'react';
import {
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
  type PressableInstance,
} from 'react-native';
import { row } from '../../../i18n/direction';
import { space } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { focusControl } from '../../accessibility/focusControl';
import { groupProps } from '../../accessibility/groupProps';
import { AppPressable } from '../../buttons/AppPressable';
import { AppIcon, type IconName } from '../../text/AppIcon';
import { AppText } from '../../text/AppText';
import { useLargeText } from '../../text/useLargeText';
import { PickerOption } from './PickerOption';
import { ROW_HEIGHT, textAt, valueAt } from './pickerOptions';

export interface AppPickerInputProps<Item extends object> {
  data?: readonly Item[];
  selected?: Item | null;
  setSelected: (item: Item) => void;
  /** Names the member that people read, and the one that tells two records apart. */
  nameLabel: keyof Item & string;
  indexLabel: keyof Item & string;
  /** Dotted path to the address of a picture. */
  imageLabel?: string;
  /** Names the member that holds the name of an icon, which goes before the picture. */
  iconLable?: keyof Item & string;
  /** Whoever shows the input opens and closes its list, by the next two. */
  nolap?: boolean;
  openNOL?: boolean;
  onOpenNOL?: (open: boolean) => void;
  /** Whether the open list moves what stands below it or covers it. */
  pushBottom?: boolean;
  iconName?: IconName;
  placeholder?: string;
  disabled?: boolean;
  accessibilityLabel?: string;
}

export function AppPickerInput<Item extends object>({
  data = [],
  selected,
  setSelected,
  nameLabel,
  indexLabel,
  imageLabel = '',
  iconLable,
  nolap = false,
  openNOL = false,
  onOpenNOL,
  pushBottom = true,
  iconName,
  placeholder = '',
  disabled = false,
  accessibilityLabel = placeholder,
}: AppPickerInputProps<Item>) {
  const styles = useThemedStyles(makeStyles);
  const { height } = useWindowDimensions();
  const control = useRef<PressableInstance>(null);
  const [ownOpen, setOwnOpen] = useState(false);
  // A list that was closed by a lock does not open again with it.
  if (disabled && ownOpen) setOwnOpen(false);
  const open = !disabled && (nolap ? openNOL : ownOpen);
  const setOpen = (next: boolean) => (nolap ? onOpenNOL?.(next) : setOwnOpen(next));

  const key = selected && valueAt(selected, indexLabel);
  const chosen = selected && data.find((item) => valueAt(item, indexLabel) === key);

  function choose(item: Item) {
    setOpen(false);
    focusControl(control.current);
    setSelected(item);
  }

  return (
    <View
      style={[styles.box, open && styles.raised]}
      onKeyUp={(event) => {
        if (event.nativeEvent.key !== 'Escape' || !open) return;
        // Or the dialog around it would close as well.
        event.stopPropagation();
        setOpen(false);
        focusControl(control.current);
      }}
    >
      <Control
        ref={control}
        label={accessibilityLabel}
        text={chosen ? textAt(chosen, nameLabel) : ''}
        placeholder={placeholder}
        iconName={iconName}
        open={open}
        disabled={disabled}
        onPress={() => setOpen(!open)}
      />
      {open ? (
        <ScrollView
          {...groupProps('radiogroup', accessibilityLabel)}
          nestedScrollEnabled
          style={[
            styles.list,
            { maxHeight: Math.max(ROW_HEIGHT, height / 2) },
            !pushBottom && styles.covering,
          ]}
        >
          {data.map((item, index) => (
            <PickerOption
              key={index}
              text={textAt(item, nameLabel)}
              iconName={iconLable && textAt(item, iconLable)}
              imageAddress={imageLabel && textAt(item, imageLabel)}
              selected={item === chosen}
              onPress={() => choose(item)}
            />
          ))}
        </ScrollView>
      ) : null}
    </View>
  );
}

interface ControlProps {
  ref: Ref<PressableInstance>;
  label: string;
  text: string;
  placeholder: string;
  iconName: IconName | undefined;
  open: boolean;
  disabled: boolean;
  onPress: () => void;
}

function Control({
  ref,
  label,
  text,
  placeholder,
  iconName,
  open,
  disabled,
  onPress,
}: ControlProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  return (
    <AppPressable
      ref={ref}
      accessibilityLabel={[label, text].filter(Boolean).join(', ')}
      accessibilityState={{ expanded: open }}
      disabled={disabled}
      onPress={onPress}
      insetFocus
      style={[styles.control, disabled && styles.disabled]}
    >
      {iconName && !large ? (
        <AppIcon name={iconName} size={20} color={open ? theme.accent : undefined} />
      ) : null}
      <AppText style={[styles.text, !text && styles.placeholder]}>{text || placeholder}</AppText>
      <AppIcon name={open ? 'expand-less' : 'expand-more'} size={22} />
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    box: { width: '100%', marginVertical: 10, borderRadius: 10, backgroundColor: theme.surface },
    raised: { zIndex: 2 },
    control: {
      flexDirection: row(),
      alignItems: 'center',
      gap: 10,
      minHeight: ROW_HEIGHT,
      // In line with the icons and words of text fields, which stand inside a border.
      paddingHorizontal: 11,
      borderRadius: 10,
    },
    disabled: { opacity: 0.5 },
    text: { flex: 1, paddingVertical: space.small },
    placeholder: { color: theme.textSecondary },
    list: {
      flexGrow: 0,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: theme.divider,
      borderBottomLeftRadius: 10,
      borderBottomRightRadius: 10,
      backgroundColor: theme.surface,
    },
    covering: { position: 'absolute', top: '100%', left: 0, right: 0 },
  });
