import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useLayoutEffect, useState } from 'react';
import { useStore } from '../shapes/useStore';
import type { ApiResponse } from './response';
import { createWrite, type WriteTerms } from './write';

/**
 * For what people change. Unlike `useApi` it goes on when the screen is left, and a notice then tells
 * of its failure.
 */
export function useWrite<Args extends readonly unknown[]>(
  endpoint: (...args: Args) => Promise<ApiResponse>,
  terms: WriteTerms,
) {
  const [write] = useState(() => createWrite(endpoint, terms));
  useLayoutEffect(() => write.configure(endpoint, terms));
  useFocusEffect(useCallback(() => write.watch(), [write]));
  const { request, reset, isWatched } = write;
  return { ...useStore(write), request, reset, isWatched };
}
