import { useNavigation } from '@react-navigation/native';
import { routes } from '../../core/routes';
import { useStore } from '../../core/shapes/useStore';
import { i18n } from '../../i18n/i18n';
import { filesAreChosen } from '../../platform/audioFiles';
import { AppRequestState } from '../../ui/state/AppRequestState';
import type { Music } from './music';

interface Props {
  library: Music['library'];
  onRetry: () => void;
}

/** Stands in place of the tracks, and says why there are none. */
export function LibraryState({ library, onRetry }: Props) {
  const { phase, tracks } = useStore(library);
  if (phase === 'permission') return <MissingAccess library={library} />;
  if (phase === 'error') {
    return (
      <AppRequestState
        compact
        state="error"
        title={i18n.t('music.scanError')}
        message=""
        retryLabel={i18n.t('music.retry')}
        onRetry={onRetry}
      />
    );
  }
  if (phase !== 'ready' && tracks.length === 0) {
    const title = i18n.t(phase === 'scanning' ? 'music.scanning' : 'music.checking');
    return <AppRequestState compact title={title} message="" />;
  }
  const isEmpty = tracks.length === 0;
  return (
    <AppRequestState
      compact
      state="empty"
      icon="music-note"
      title={i18n.t(isEmpty ? 'music.emptyTitle' : 'music.noMatchesTitle')}
      message={i18n.t(isEmpty ? 'music.emptyMessage' : 'music.noMatchesMessage')}
    />
  );
}

function MissingAccess({ library }: Pick<Props, 'library'>) {
  const navigation = useNavigation();
  const canAskAgain = useStore(library, (state) => state.canAskAgain);
  if (!canAskAgain) {
    return (
      <AppRequestState
        compact
        state="permission"
        title={i18n.t('music.permissionTitle')}
        message={i18n.t('music.permanentPermission')}
        secondaryLabel={i18n.t('music.adminSettings')}
        onSecondaryPress={() => navigation.navigate(routes.ACCOUNT)}
      />
    );
  }
  return (
    <AppRequestState
      compact
      state="permission"
      icon={filesAreChosen ? 'music-note' : undefined}
      title={i18n.t(filesAreChosen ? 'music.chooseTitle' : 'music.permissionTitle')}
      message={i18n.t(filesAreChosen ? 'music.chooseMessage' : 'music.permissionMessage')}
      retryLabel={i18n.t(filesAreChosen ? 'music.chooseFiles' : 'music.grantAccess')}
      retryIcon={null}
      onRetry={() => void library.scan({ requestPermission: true })}
    />
  );
}

/** Above the tracks, while they are read again or when that failed. */
export function LibraryBanner({ library, onRetry }: Props) {
  const { phase, tracks } = useStore(library);
  if (tracks.length === 0 || phase === 'ready') return null;
  if (phase !== 'error') {
    return <AppRequestState compact title={i18n.t('music.scanning')} message="" />;
  }
  return (
    <AppRequestState
      compact
      state="error"
      title={i18n.t('music.rescanError')}
      message=""
      retryLabel={i18n.t('music.retry')}
      onRetry={onRetry}
    />
  );
}
