import { useEffect, useState } from 'react';
import type { Zone } from '../../core/model/types';
import { useStore } from '../../core/shapes/useStore';
import { UserWebsocket } from '../../core/socket/userWebsocket';
import { createLiveZoneSummary } from './liveZoneSummary';
import type { ZoneSummary } from './zoneSummary';

export function useZoneSummary(zone: Zone): ZoneSummary {
  const [summary] = useState(() => createLiveZoneSummary(zone, UserWebsocket.getInstance()));
  useEffect(() => summary.follow(zone), [summary, zone]);
  return useStore(summary);
}
