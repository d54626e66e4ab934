import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { sessionApi } from '../../../core/api/endpoints/sessionApi';
import { useWrite } from '../../../core/api/useWrite';
import { useApiResource } from '../../../core/api/useApiResource';
import type { ResourceId } from '../../../core/model/types';
import { row, textStart } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { withAlpha } from '../../../theme/color';
import { radius, space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppErrorMessage } from '../../../ui/form/AppErrorMessage';
import { useListRefresh } from '../../../ui/lists/useListRefresh';
import { AppRequestState } from '../../../ui/state/AppRequestState';
import { ReadState } from '../../../ui/state/ReadState';
import { AppHeader } from '../../../ui/surface/AppHeader';
import { AppScreen } from '../../../ui/surface/AppScreen';
import { PageColumn } from '../../../ui/surface/PageColumn';
import { AppIcon } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import { AccountSessionItem, type LoginSession } from './AccountSessionItem';

const isSessionList = (data: unknown): data is LoginSession[] => Array.isArray(data);

/** Every phone and browser that is signed in to the account. */
export function AccountSession() {
  const styles = useThemedStyles(makeStyles);
  const list = useApiResource(sessionApi.getSessionList, { validate: isSessionList });
  const { data, request, cancel } = list;
  const deletion = useWrite(sessionApi.deleteSession, {
    action: i18n.t('confirm.deleteSessionTitle'),
  });
  useEffect(() => void request(), [request]);
  const refreshProps = useListRefresh({ onRefresh: () => request(), onCancel: cancel });

  async function remove(pk: ResourceId) {
    if (!deletion.loading && (await deletion.request(pk)).ok) void request();
  }

  return (
    <AppScreen>
      <AppHeader back title={i18n.t('account.sessionManagement')} />
      {data ? (
        <PageColumn {...refreshProps}>
          <ReadState compact of={list} />
          <AccountSessionIntro />
          <AppErrorMessage error={deletion.errorMessage} visible={deletion.errorMessage !== null} />
          {data.length === 0 ? (
            <AppRequestState
              icon="devices-other"
              state="empty"
              title={i18n.t('account.sessionsEmpty')}
              message=""
            />
          ) : null}
          <View style={styles.cards}>
            {data.map((session) => (
              <AccountSessionItem
                key={String(session.pk)}
                session={session}
                handleDelete={(pk) => void remove(pk)}
                mutationPending={deletion.loading}
              />
            ))}
          </View>
        </PageColumn>
      ) : (
        <ReadState of={list} />
      )}
    </AppScreen>
  );
}

function AccountSessionIntro() {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.intro}>
      <View style={styles.key}>
        <AppIcon name="vpn-key" size={18} color={theme.onAccent} />
      </View>
      <AppText style={styles.introText}>{i18n.t('account.sessionsIntro')}</AppText>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    cards: { gap: 10 },
    intro: {
      padding: 14,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
      borderRadius: radius.large,
      backgroundColor: withAlpha(theme.accent, 0x1a),
    },
    key: {
      width: 34,
      height: 34,
      borderRadius: 10,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.accent,
    },
    introText: { flex: 1, fontSize: textSize.note, textAlign: textStart() },
  });
