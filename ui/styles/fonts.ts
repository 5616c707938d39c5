import type { TextStyle } from 'react-native';

/** The app's font has a separate family for each weight. */
export function poppinsFor(weight: TextStyle['fontWeight']): string {
  const value = weight === 'bold' ? 700 : weight === 'normal' || weight === undefined ? 400 : Number(weight);
  if (value >= 800) return 'Poppins-ExtraBold';
  if (value >= 700) return 'Poppins-Bold';
  if (value >= 600) return 'Poppins-SemiBold';
  if (value >= 500) return 'Poppins-Medium';
  return 'Poppins';
}
