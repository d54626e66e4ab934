import { useEffect, useLayoutEffect, useState } from 'react';
import { FORBIDDEN } from '../core/api/http';
import { liveHome } from '../core/family/liveHome';
import type { ResourceId } from '../core/model/types';
import { useStore } from '../core/shapes/useStore';
import { i18n, type PlainTextKey } from '../i18n/i18n';
import { showAppMessage } from '../ui/dialogs/flash';
import { createListOrder, type ListOrderPorts } from '../ui/lists/createListOrder';

interface Options extends Pick<ListOrderPorts, 'save' | 'reload'> {
  /** What to say of a refused change when its list has been left. */
  failure: PlainTextKey;
}

/** Rooms or devices in the order that the home lists, or that a person just gave. */
export function useListOrder(listed: readonly ResourceId[], { save, reload, failure }: Options) {
  const [order] = useState(() =>
    createListOrder(listed, {
      save: async (move) => ((await liveHome.confirmed()) ? save(move) : FORBIDDEN),
      readBack: reload,
      reload,
      onUnseenFailure: () => showAppMessage({ message: i18n.t(failure), type: 'danger' }),
    }),
  );
  useLayoutEffect(() => order.take(listed), [order, listed]);
  useEffect(() => () => order.close(), [order]);
  return { order, ...useStore(order) };
}
