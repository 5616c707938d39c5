import { space } from '@/ui/layout';

/** A row with a coloured left edge. It has less padding on that side, so that the text of all rows stays aligned. */
export const MARKED_ROW = { borderLeftWidth: 3, paddingLeft: space.lg - 3 } as const;
