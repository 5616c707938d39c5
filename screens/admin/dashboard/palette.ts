import type { AdminTone } from '@/ui/theme/tones';

/**
 * Colours for shapes on the dashboard. Text uses the theme's colour for `tone` instead, because most of these colours would make it
 * hard to read.
 */
export const ACCENTS = {
  green: { color: '#587518', soft: '#EEF6D6', tone: 'brand' },
  olive: { color: '#6C8C1C', soft: '#EEF6D6', tone: 'brand' },
  brightGreen: { color: '#2AC769', soft: '#EEF6D6', tone: 'success' },
  blue: { color: '#4C7CF0', soft: '#ECF2FF', tone: 'info' },
  amber: { color: '#F5B546', soft: '#FFF2DF', tone: 'warning' },
  darkAmber: { color: '#C98209', soft: '#FFF2DF', tone: 'warning' },
  red: { color: '#E96B6B', soft: '#FFE8E8', tone: 'danger' },
  purple: { color: '#8B6EF5', soft: '#F2EAFF', tone: 'purple' },
  teal: { color: '#0F766E', soft: '#DDF4EF', tone: 'success' },
  grey: { color: '#98A2B3', soft: '#F0F3E9', tone: 'default' },
} as const satisfies Record<string, { color: string; soft: string; tone: AdminTone }>;

export type Accent = keyof typeof ACCENTS;
