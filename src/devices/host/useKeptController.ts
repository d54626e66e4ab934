import { useEffect, useState } from 'react';
import type { Registration } from '../../core/model/types';
import { useScreenInFront } from '../interaction/useScreenInFront';
import type { Keeper, KeptController } from './keptControllers';

/** The controller of the device that a widget stands for. */
export function useKeptController<Controller extends KeptController>(
  keeper: Keeper<Controller>,
  registration: Registration,
): Controller {
  const screen = useScreenInFront();
  const [kept] = useState(() => keeper(registration, screen));
  useEffect(() => kept.show(), [kept]);
  return kept.controller;
}
