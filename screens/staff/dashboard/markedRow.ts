import { space } from '@/ui/layout';

/** The style of a row with a coloured left edge. It has less padding to make up for the edge, so that the text of all rows stays aligned. */
export const MARKED_ROW = { borderLeftWidth: 3, paddingLeft: space.lg - 3 } as const;
