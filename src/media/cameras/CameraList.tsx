import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { idText, sameID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import { row } from '../../i18n/direction';
import { panelText } from '../../i18n/panelText';
import { AppFlatList } from '../../ui/lists/AppFlatList';
import { useListRefresh } from '../../ui/lists/useListRefresh';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { useTabBarSpace } from '../../ui/tabChrome/TabChromeProvider';
import { CameraListItem } from './CameraListItem';
import { cameraListLayout } from './cameraLayout';
import type { ListedCamera } from './createCameraRepository';
import { useSize } from './useSize';

interface Props {
  cameras: readonly ListedCamera[];
  selectedID?: ResourceId;
  setSelected: (camera: ListedCamera) => void;
  canEdit: boolean;
  homeID: ResourceId;
  onRefresh: () => Promise<void>;
}

export function CameraList({ cameras, selectedID, onRefresh, ...item }: Props) {
  const window = useWindowDimensions();
  const { size, onLayout } = useSize();
  const bottom = useTabBarSpace() + 12;
  const refreshProps = useListRefresh({ onRefresh });
  const { columns, gap, inset, itemWidth } = cameraListLayout(size?.width || window.width);
  if (!cameras.length) {
    return <AppRequestState state="empty" icon="videocam" message={panelText('noCameras')} />;
  }
  return (
    <View onLayout={onLayout} style={styles.list}>
      <AppFlatList
        {...refreshProps}
        // A list cannot change its number of columns.
        key={columns}
        numColumns={columns}
        data={cameras}
        keyExtractor={({ id }) => idText(id) ?? ''}
        renderItem={({ item: camera }) => (
          <CameraListItem
            {...item}
            camera={camera}
            width={itemWidth}
            selected={sameID(camera.id, selectedID)}
          />
        )}
        columnWrapperStyle={columns > 1 ? { flexDirection: row(), gap } : undefined}
        contentContainerStyle={{
          gap,
          paddingHorizontal: inset,
          paddingTop: 8,
          paddingBottom: bottom,
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({ list: { flex: 1, width: '100%' } });
