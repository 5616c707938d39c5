import { createContext } from 'react';

/**
 * Whether a control is on a card that is itself a link. The card lets presses pass through to the link, so the control must catch
 * its own presses.
 */
export const AboveLinkContext = createContext(false);
