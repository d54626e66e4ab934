import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { Modal, StyleSheet, View } from 'react-native';
import { memberApi } from '../../../core/api/endpoints/memberApi';
import { useApiResource } from '../../../core/api/useApiResource';
import type { ResourceId } from '../../../core/model/types';
import { usePanelIdleBlock } from '../../../core/panel/panelContexts';
import { routes } from '../../../core/routes';
import { textStart } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { font, space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useThemedStyles } from '../../../theme/ThemeProvider';
import { SettingsMenuRow } from '../../../ui/settings/SettingsMenuRow';
import { SettingsSection } from '../../../ui/settings/SettingsSection';
import { ReadState } from '../../../ui/state/ReadState';
import { AppText } from '../../../ui/text/AppText';
import { MemberCard } from './MemberCard';
import { MemberQrCodeScanner } from './MemberQrCodeScanner';
import { isMemberList } from './memberRecords';

const neverEmpty = () => false;

/** Who lives in the home. Its owner adds people, and opens what each of them may do. */
export function FamilyMembers({ familyPK }: { familyPK: ResourceId }) {
  const styles = useThemedStyles(makeStyles);
  const navigation = useNavigation();
  const [isScanning, setScanning] = useState(false);
  const list = useApiResource(memberApi.getMemberList, {
    validate: isMemberList,
    isEmpty: neverEmpty,
  });
  const { data, request, cancel, errorMessage } = list;
  useFocusEffect(
    useCallback(() => {
      void request(familyPK);
      return () => {
        setScanning(false);
        cancel();
      };
    }, [request, cancel, familyPK]),
  );
  const mayManage = data?.owner.is_me === true && !list.refreshing && errorMessage === null;
  usePanelIdleBlock(isScanning && mayManage, 'member-scanner');

  const closeScanner = () => {
    setScanning(false);
    void request(familyPK);
  };

  return (
    <View style={styles.members}>
      <View>
        <AppText role="heading" aria-level={2} style={styles.title}>
          {i18n.t('home.membersTitle')}
        </AppText>
        {data ? <AppText style={styles.subtitle}>{i18n.t('home.membersSubtitle')}</AppText> : null}
      </View>
      <ReadState compact of={list} />
      {data ? (
        <SettingsSection>
          <MemberCard record={data.owner} />
          {data.members.map((member) => (
            <MemberCard
              key={member.pk}
              record={member}
              onPress={
                mayManage && member.permission?.edit === true
                  ? () =>
                      navigation.navigate(routes.ACCESS_MANAGEMENT, {
                        familyPK,
                        memberPK: member.pk,
                        edit: true,
                      })
                  : undefined
              }
            />
          ))}
        </SettingsSection>
      ) : null}
      {mayManage ? (
        <SettingsSection>
          <SettingsMenuRow
            icon="person-add"
            label={i18n.t('home.familyMemberAdd')}
            description={i18n.t('home.familyMemberAddSubtitle')}
            onPress={() => setScanning(true)}
          />
        </SettingsSection>
      ) : null}
      <Modal
        transparent
        animationType="slide"
        aria-label={i18n.t('home.member.qrCodeScanTitle')}
        visible={isScanning && mayManage}
        onRequestClose={closeScanner}
      >
        <MemberQrCodeScanner closeModal={closeScanner} familyPK={familyPK} />
      </Modal>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    members: { marginTop: space.large, gap: space.medium },
    title: { fontFamily: font.bold, fontSize: textSize.body, textAlign: textStart() },
    subtitle: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
  });
