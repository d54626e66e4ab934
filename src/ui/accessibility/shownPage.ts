import { createContext } from 'react';

/** Whether the page around is the one on the screen, and not covered by another one. */
export const ShownPage = createContext(true);
