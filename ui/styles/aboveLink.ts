import { createContext } from 'react';

/** Whether a control stands on a card that is a link all over, and must take its own presses. */
export const AboveLink = createContext(false);
