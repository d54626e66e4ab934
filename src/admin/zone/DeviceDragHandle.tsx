import { StyleSheet, View } from 'react-native';
import { select } from '../../i18n/direction';
import { touchSize } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { DragHandle } from '../../ui/lists/DragHandle';
import { AppIcon } from '../../ui/text/AppIcon';

/** Stands in the header of a device's card, beside its menu. Screen readers move the card by its name. */
export function DeviceDragHandle() {
  const { theme } = useActiveTheme();
  return (
    <DragHandle style={[styles.place, select({ left: touchSize }, { right: touchSize })]}>
      <View aria-hidden style={styles.handle}>
        <AppIcon name="drag-indicator" size={22} color={theme.textSecondary} />
      </View>
    </DragHandle>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute', top: 8 },
  handle: { width: touchSize, height: touchSize, alignItems: 'center', justifyContent: 'center' },
});
