export interface ThemePalette {
  background: string;
  card: string;
  surface: string;
  elevated: string;
  input: string;
  text: string;
  muted: string;
  soft: string;
  icon: string;
  iconMuted: string;
  border: string;
  divider: string;
  brand: string;
  brandDark: string;
  brandSoft: string;
  success: string;
  successSoft: string;
  warning: string;
  warningSoft: string;
  danger: string;
  dangerSoft: string;
  info: string;
  infoSoft: string;
  purple: string;
  purpleSoft: string;
  overlay: string;
  tabBar: string;
  tabInactive: string;
}

export const lightPalette: ThemePalette = {
  background: '#F7F8F4',
  card: '#FFFFFF',
  surface: '#F0F3E9',
  elevated: '#FFFFFF',
  input: '#FFFFFF',
  text: '#17212B',
  muted: '#4A5666',
  soft: '#626F80',
  icon: '#2A3643',
  iconMuted: '#626F80',
  border: '#DFE5D5',
  divider: '#E9EDE1',
  brand: '#9DBD41',
  brandDark: '#567213',
  brandSoft: '#EEF6D6',
  success: '#027A48',
  successSoft: '#ECFDF3',
  warning: '#B54708',
  warningSoft: '#FFF2DF',
  danger: '#C4251A',
  dangerSoft: '#FFE8E8',
  info: '#1F66BD',
  infoSoft: '#ECF2FF',
  purple: '#7C3AED',
  purpleSoft: '#F7F3FF',
  overlay: 'rgba(15, 23, 42, 0.36)',
  tabBar: '#FFFFFF',
  tabInactive: '#626F80',
};

export const darkPalette: ThemePalette = {
  background: '#10140F',
  card: '#181E16',
  surface: '#20281D',
  elevated: '#1D241A',
  input: '#141A12',
  text: '#F4F7EE',
  muted: '#BAC4B0',
  soft: '#98A48D',
  icon: '#E4EBDA',
  iconMuted: '#98A48D',
  border: '#2E3829',
  divider: '#252E21',
  brand: '#9DBD41',
  brandDark: '#C2DD67',
  brandSoft: '#27351E',
  success: '#86EFAC',
  successSoft: '#173822',
  warning: '#FCD34D',
  warningSoft: '#3B2B13',
  danger: '#FF8A80',
  dangerSoft: '#3A1716',
  info: '#93C5FD',
  infoSoft: '#142A45',
  purple: '#C4B5FD',
  purpleSoft: '#2E2447',
  overlay: 'rgba(0, 0, 0, 0.62)',
  tabBar: '#141A12',
  tabInactive: '#98A48D',
};

/** The colour of text and icons on `brand`, in both themes. White isn't readable on the brand's green. */
export const ON_BRAND = '#24310F';
