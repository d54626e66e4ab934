import type { ReactNode, Ref } from 'react';
import { Platform, StyleSheet, View } from 'react-native';
import { alignStart, row, select } from '../../i18n/direction';
import { space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../buttons/AppPressable';
import { AppIcon, type IconName } from '../text/AppIcon';
import { AppImageRounded } from '../text/AppImageRounded';
import { AppText } from '../text/AppText';
import { SwipeRow, type SwipeRowMethods } from './SwipeRow';

interface Props {
  title: string;
  subTitle?: string | null;
  imageUrl?: string | null;
  imageSize?: number;
  /** First in the row. */
  IconComponent?: ReactNode;
  /** After the texts. */
  LeftComponent?: ReactNode;
  arrowIconName?: IconName;
  onPress?: () => void;
  /** Sets the row apart from the one before it. */
  space?: boolean;
  renderRightActions?: () => ReactNode;
  disabled?: boolean;
  accessibilityLabel?: string;
  accessibilityHint?: string;
  ref?: Ref<SwipeRowMethods>;
}

export function AppListItem({ renderRightActions, space: apart, ref, ...content }: Props) {
  return (
    <View style={apart && styles.apart}>
      <SwipeRow renderRightActions={renderRightActions} ref={ref}>
        <RowContent {...content} />
      </SwipeRow>
    </View>
  );
}

function RowContent({
  title,
  subTitle,
  imageUrl,
  imageSize = 70,
  IconComponent,
  LeftComponent,
  arrowIconName = select('chevron-left', 'chevron-right'),
  onPress,
  disabled = false,
  // A browser has no hints: there a row is named by all that stands in it.
  accessibilityLabel = Platform.OS === 'web' ? '' : title,
  accessibilityHint = subTitle ?? undefined,
}: Omit<Props, 'ref' | 'renderRightActions' | 'space'>) {
  const themed = useThemedStyles(makeStyles);
  return (
    <AppPressable
      accessibilityLabel={accessibilityLabel}
      accessibilityHint={accessibilityHint}
      disabled={disabled}
      onPress={() => onPress?.()}
      insetFocus
      pressedStyle={themed.pressed}
      style={themed.row}
    >
      {IconComponent}
      {imageUrl ? <AppImageRounded uri={imageUrl} size={imageSize} /> : null}
      <View style={themed.texts}>
        <AppText>{title}</AppText>
        {subTitle ? <AppText style={themed.subTitle}>{subTitle}</AppText> : null}
      </View>
      {LeftComponent}
      {disabled ? null : <AppIcon name={arrowIconName} size={25} />}
    </AppPressable>
  );
}

const styles = StyleSheet.create({
  apart: { marginTop: 20 },
});

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    row: {
      width: '100%',
      minHeight: touchSize,
      padding: 10,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.small,
      backgroundColor: theme.surface,
    },
    pressed: { backgroundColor: theme.divider },
    texts: { flex: 1, justifyContent: 'center', alignItems: alignStart() },
    subTitle: { fontSize: textSize.note, color: theme.textSecondary },
  });
