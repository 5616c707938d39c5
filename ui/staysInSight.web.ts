import type { ViewStyle } from 'react-native';
import { space } from '@/ui/layout';

export const staysInSight = { position: 'sticky', top: space.sm } as unknown as ViewStyle;
