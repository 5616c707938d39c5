/** Distances, corners and touch sizes that all screens share. */
export const space = { xs: 4, sm: 8, md: 12, lg: 16, xl: 24, xxl: 32 } as const;
export const radius = { sm: 8, md: 12, lg: 16, xl: 22, round: 999 } as const;

/** The smallest height and width of everything that can be pressed. */
export const TOUCH_SIZE = 44;

/** The width up to which texts and forms are readable. The content of a page that isn't wide stops there. */
export const READABLE_WIDTH = 760;

/** The width of a page: of its heading, of two columns, grids of cards and the admin console. */
export const WIDE_PAGE_WIDTH = 1180;

/** The space for the ring around the focus: a strip that scrolls sideways would otherwise cut it off. */
export const FOCUS_RING = 4;

/** For rows next to each other or to the window's edge, which would cover a ring around them. */
export const RING_INSIDE = { outlineOffset: -2 } as const;
