import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import * as v from 'valibot';
import { userApi } from '../../../core/api/endpoints/userApi';
import { useWrite } from '../../../core/api/useWrite';
import { useApiResource } from '../../../core/api/useApiResource';
import { isPlainRecord } from '../../../core/model/records';
import { textStart } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { font, space, textSize } from '../../../theme/measures';
import { useThemedStyles } from '../../../theme/ThemeProvider';
import { AppDatePickerField } from '../../../ui/datetime/AppDatePickerField';
import { todayDate } from '../../../ui/datetime/dateTimeValues';
import { AppCircleImagePickerField } from '../../../ui/form/AppCircleImagePickerField';
import { AppErrorMessage } from '../../../ui/form/AppErrorMessage';
import { AppForm } from '../../../ui/form/AppForm';
import { AppFormField } from '../../../ui/form/AppFormField';
import type { FormActions } from '../../../ui/form/formSubmission';
import { requiredName } from '../../../ui/form/requiredText';
import { ReadState } from '../../../ui/state/ReadState';
import { AppHeader } from '../../../ui/surface/AppHeader';
import { AppScreen } from '../../../ui/surface/AppScreen';
import { AppText } from '../../../ui/text/AppText';
import { AccountGoogleCard } from './AccountGoogleCard';
import {
  type Profile,
  profileChange,
  profileClearsConfirmed,
  type ProfileValues,
  valuesOf,
} from './profileUpdate';

const isProfile = (data: unknown): data is Profile => isPlainRecord(data);
const neverEmpty = () => false;

/** The first day of the year 1300 in the Persian calendar. */
const EARLIEST_BIRTHDAY = '1921-03-21';

export function AccountProfile() {
  const profile = useApiResource(userApi.getUserProfile, {
    validate: isProfile,
    isEmpty: neverEmpty,
  });
  const { request, data } = profile;
  useEffect(() => void request(), [request]);
  return (
    <AppScreen>
      <AppHeader back title={i18n.t('account.profileEdit')} />
      {data ? <ProfileForm profile={data} /> : <ReadState of={profile} />}
    </AppScreen>
  );
}

function ProfileForm({ profile }: { profile: Profile }) {
  const styles = useThemedStyles(makeStyles);
  const navigation = useNavigation();
  const { request, errorMessage } = useWrite(userApi.putUserProfile, {
    action: i18n.t('account.profileEdit'),
  });
  const [initial] = useState(() => valuesOf(profile));
  const [hasFailedToClear, setFailedToClear] = useState(false);
  const failure = hasFailedToClear ? i18n.t('account.profileClearFailed') : errorMessage;

  async function save(values: ProfileValues, { markSubmitSucceeded }: FormActions) {
    setFailedToClear(false);
    const reply = await request(profileChange(initial, values));
    if (!reply.ok) return;
    if (!profileClearsConfirmed(values, profile, reply.data)) {
      setFailedToClear(true);
      return;
    }
    markSubmitSucceeded();
    if (navigation.isFocused()) navigation.goBack();
  }

  return (
    <AppForm
      initialValues={initial}
      validationSchema={v.object({ firstName: requiredName(), lastName: requiredName() })}
      submitOnBack
      onSubmit={save}
    >
      <AppCircleImagePickerField name="profilePic" size={110} />
      <AppErrorMessage error={failure} visible={failure !== null} />
      <AppText role="heading" aria-level={2} style={styles.title}>
        {i18n.t('account.personalInfo')}
      </AppText>
      <AppFormField name="firstName" iconName="person" placeholder={i18n.t('form.firstName')} />
      <AppFormField
        name="lastName"
        iconName="person-search"
        placeholder={i18n.t('form.lastName')}
      />
      <AppDatePickerField
        name="birthDate"
        iconName="date-range"
        title={i18n.t('form.birthDate')}
        minimumDate={EARLIEST_BIRTHDAY}
        maximumDate={todayDate()}
        allowClear
      />
      <AppFormField name="city" iconName="location-city" placeholder={i18n.t('form.city')} />
      <AppText role="heading" aria-level={2} style={styles.title}>
        {i18n.t('account.connectedAccounts')}
      </AppText>
      <AccountGoogleCard />
    </AppForm>
  );
}

const makeStyles = () =>
  StyleSheet.create({
    title: {
      marginTop: space.large,
      fontFamily: font.bold,
      fontSize: textSize.body,
      textAlign: textStart(),
    },
  });
