import type { ReactNode } from 'react';

/** A list that rests while another screen covers it. A phone sees to that by itself. */
export const Resting = ({ children }: { children: ReactNode }) => children;
