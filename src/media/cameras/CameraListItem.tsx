import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ResourceId } from '../../core/model/types';
import { row } from '../../i18n/direction';
import { panelText } from '../../i18n/panelText';
import { withAlpha } from '../../theme/color';
import { font, radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppListItemAction } from '../../ui/lists/AppListItemAction';
import { SwipeRow, type SwipeRowMethods } from '../../ui/lists/SwipeRow';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import type { ListedCamera } from './createCameraRepository';
import { useCameraEditor } from './useCameraEditor';

interface Props {
  camera: ListedCamera;
  homeID: ResourceId;
  width: number;
  selected?: boolean;
  setSelected: (camera: ListedCamera) => void;
  canEdit?: boolean;
}

export function CameraListItem({
  camera,
  homeID,
  width,
  selected = false,
  setSelected,
  canEdit = false,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const openEditor = useCameraEditor(homeID);
  const swipe = useRef<SwipeRowMethods>(null);
  const editLabel = `${panelText('cameraEdit')}: ${camera.name}`;
  function edit() {
    swipe.current?.cloasSwipeable();
    openEditor(camera.id);
  }
  return (
    <View style={[styles.frame, selected && styles.selectedFrame, { width }]}>
      <SwipeRow
        ref={swipe}
        renderRightActions={
          canEdit
            ? () => (
                <AppListItemAction
                  name="edit"
                  color={theme.accent}
                  accessibilityLabel={editLabel}
                  isShortcut
                  onPress={edit}
                />
              )
            : undefined
        }
      >
        <View style={styles.card}>
          <AppPressable
            accessibilityLabel={camera.name}
            accessibilityState={{ selected }}
            insetFocus
            onPress={() => setSelected(camera)}
            style={[styles.main, selected && styles.selected]}
          >
            <AppIcon
              name="videocam"
              size={24}
              color={selected ? theme.accent : theme.textSecondary}
            />
            <View style={styles.texts}>
              <AppText numberOfLines={2} style={styles.name}>
                {camera.name}
              </AppText>
              {selected ? (
                <AppText style={styles.note}>{panelText('cameraViewing')}</AppText>
              ) : null}
            </View>
            <AppIcon
              name={selected ? 'check-circle' : 'play-circle-outline'}
              size={24}
              color={theme.accent}
            />
          </AppPressable>
          {canEdit ? (
            <AppPressable
              accessibilityLabel={editLabel}
              insetFocus
              onPress={edit}
              style={[styles.edit, selected && styles.selected]}
            >
              <AppIcon name="edit" size={22} color={theme.textSecondary} />
            </AppPressable>
          ) : null}
        </View>
      </SwipeRow>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    frame: {
      borderWidth: 1,
      borderColor: theme.border,
      borderRadius: radius.large,
      overflow: 'hidden',
    },
    selectedFrame: { borderColor: theme.accent },
    card: {
      flexDirection: row(),
      alignItems: 'stretch',
      minHeight: 72,
      // Opaque, since the button that a swipe uncovers lies beneath.
      backgroundColor: theme.surface,
    },
    selected: { backgroundColor: withAlpha(theme.accent, 0x12) },
    main: {
      flex: 1,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
      padding: space.medium,
    },
    texts: { flex: 1 },
    name: { fontFamily: font.bold },
    note: { fontSize: textSize.small, color: theme.accent },
    edit: {
      minWidth: touchSize + space.small,
      minHeight: 56,
      alignItems: 'center',
      justifyContent: 'center',
    },
  });
