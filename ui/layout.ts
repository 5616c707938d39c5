/** Distances, corners and touch sizes that all screens share. */
export const space = { xs: 4, sm: 8, md: 12, lg: 16, xl: 24, xxl: 32 } as const;
export const radius = { sm: 8, md: 12, lg: 16, xl: 22, round: 999 } as const;

/** Everything that can be pressed is at least this high and wide. */
export const TOUCH_SIZE = 44;

/** Texts and forms stay readable on wide windows. */
export const READABLE_WIDTH = 760;

/** The one other width of a page: for two columns, grids of cards and the admin console. */
export const WIDE_PAGE_WIDTH = 1180;

/** Strips that scroll sideways cut off what stands beyond their edges; so much must stay for the ring around a focus. */
export const FOCUS_RING = 4;

/** For rows that touch their neighbours or the window's edge, which would cover a ring around them. */
export const RING_INSIDE = { outlineOffset: -2 } as const;
