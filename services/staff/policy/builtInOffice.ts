import { DEFAULT_OFFICE_RADIUS_METERS, type ActiveOffice } from '@/services/staff/location/officeLocation';
import { toNumber } from '@/values/recordShape';

/** The default office, until an administrator saves an attendance policy. Its position and name are set when the app is built. */
export const BUILT_IN_OFFICE: Readonly<ActiveOffice> = {
  latitude: toNumber(process.env.EXPO_PUBLIC_OFFICE_LATITUDE) ?? 6.4402,
  longitude: toNumber(process.env.EXPO_PUBLIC_OFFICE_LONGITUDE) ?? 3.4705,
  radiusMeters: DEFAULT_OFFICE_RADIUS_METERS,
  label: process.env.EXPO_PUBLIC_OFFICE_LABEL?.trim() || 'Tavrel Head Office',
  isActive: true,
};
