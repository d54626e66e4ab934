import { ScrollView, StyleSheet, type ScrollViewProps } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { columnWidth, space } from '../../theme/measures';

/** What a screen shows under its header: one column that scrolls, and stays readable on a tablet. */
export function PageColumn({ contentContainerStyle, ...rest }: ScrollViewProps) {
  const { bottom } = useSafeAreaInsets();
  return (
    <ScrollView
      style={styles.page}
      contentContainerStyle={[
        styles.column,
        { paddingBottom: bottom + space.huge },
        contentContainerStyle,
      ]}
      {...rest}
    />
  );
}

const styles = StyleSheet.create({
  page: { width: '100%' },
  column: {
    width: '100%',
    maxWidth: columnWidth + 2 * space.screen,
    alignSelf: 'center',
    paddingHorizontal: space.screen,
    gap: space.large,
  },
});
