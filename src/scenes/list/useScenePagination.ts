import { useEffect, useState } from 'react';
import { sceneApi } from '../../core/api/endpoints/sceneApi';
import { errorText } from '../../core/api/errorText';
import type { ApiFailure } from '../../core/api/response';
import { liveHome } from '../../core/family/liveHome';
import { sameID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import { useStore } from '../../core/shapes/useStore';
import { UserWebsocket } from '../../core/socket/userWebsocket';
import { useUserWebSocketState } from '../../core/socket/useUserWebSocketState';
import { useScreenInFront } from '../../devices/interaction/useScreenInFront';
import { i18n } from '../../i18n/i18n';
import { isStateActive } from '../model/scene';
import { scenePresentationStore } from '../scenePresentationStore';
import { sceneRecords } from '../sceneRecords';
import { createScenePaginationController } from './createScenePaginationController';

/** The scenes of a home for the list in front of the person. Another home needs another list. */
export function useScenePagination(familyPK: ResourceId) {
  const screen = useScreenInFront();
  const active = useStore(screen);
  const { connected } = useUserWebSocketState();
  const [pages] = useState(() =>
    createScenePaginationController({
      requestPage: (page, options) => sceneApi.getSceneList(familyPK, page, options),
      isInFront() {
        const { family } = liveHome.getSnapshot();
        const isShown = sameID(family?.pk, familyPK) && family?.permission?.edit === true;
        return isShown && screen.getSnapshot();
      },
      records: sceneRecords,
      tidyUp: scenePresentationStore.remove,
    }),
  );
  useEffect(() => {
    if (!active) return undefined;
    void pages.refresh();
    return pages.cancel;
  }, [active, pages]);
  // Nobody knows what was switched elsewhere while the live connection was gone.
  useEffect(() => {
    if (connected) void pages.refresh();
  }, [connected, pages]);

  const { data, status, nextPage, errorResponse, moreError } = useStore(pages);
  useEffect(() => followScenes(data ?? []), [data]);
  const { refresh, cancel, loadMore, retryMore, remove, startOver } = pages;
  return {
    data,
    status,
    nextPage,
    active,
    errorMessage: errorResponse && failureMessage(errorResponse),
    moreErrorMessage: moreError && failureMessage(moreError),
    request: refresh,
    cancel,
    loadMore,
    retryMore,
    remove,
    startOver,
  };
}

/** Takes the news of all listed scenes: cards out of sight show the same records when they come back. */
function followScenes(pks: readonly ResourceId[]): () => void {
  const socket = UserWebsocket.getInstance();
  const stops = pks.map((pk) =>
    socket.subscribe('update_scene', pk, (state) =>
      sceneRecords.setActive(pk, isStateActive(state)),
    ),
  );
  return () => stops.forEach((stop) => stop());
}

const CONNECTION_PROBLEMS: readonly string[] = [
  'NETWORK_ERROR',
  'CONNECTION_ERROR',
  'TIMEOUT_ERROR',
];

function failureMessage(failure: ApiFailure): string {
  if (failure.status === 403) return i18n.t('requestState.permissionMessage');
  if (failure.status === 404) return i18n.t('error.gone');
  if (failure.problem === 'INVALID_RESPONSE') return i18n.t('requestState.invalidMessage');
  if (CONNECTION_PROBLEMS.includes(failure.problem)) return i18n.t('error.serverLoss');
  return errorText(failure) ?? i18n.t('requestState.errorMessage');
}
