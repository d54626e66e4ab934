import { StyleSheet, View } from 'react-native';
import { useFamilyOperations, useFamilySelection } from '../core/selection/SelectedFamilyProvider';
import { i18n } from '../i18n/i18n';
import { space } from '../theme/measures';
import { DevicePanel } from '../devices/tiles/DevicePanel';
import { AppScreen } from '../ui/surface/AppScreen';
import { HomePage } from './HomePage';
import { VIEW_DEVICES } from './homeViews';

const nothing = () => {};

/** Stands for the account's homes in builds that show every kind of device. */
export function DemoHome() {
  const home = useFamilySelection(({ selectedFamily }) => selectedFamily);
  const { refreshSelectedFamily, cancelFamilyRequest } = useFamilyOperations();
  if (!home) return <AppScreen loading />;
  return (
    <HomePage
      families={[home]}
      onSelectFamily={nothing}
      allowedViews={[VIEW_DEVICES]}
      view={VIEW_DEVICES}
      onChangeView={nothing}
      onRefresh={refreshSelectedFamily}
      onRefreshCancel={cancelFamilyRequest}
      notice={
        <View style={styles.banner}>
          <DevicePanel
            icon="science"
            iconType="MaterialIcons"
            title={i18n.t('home.mockGalleryTitle')}
            hint={i18n.t('home.mockGalleryDescription')}
            tone="warning"
          />
        </View>
      }
    />
  );
}

const styles = StyleSheet.create({
  banner: { width: '100%', maxWidth: 760, alignSelf: 'center', padding: space.screen },
});
