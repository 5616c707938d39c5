/** Where clients write for help, and about their personal data; set when the app is built. */
export const SUPPORT_EMAIL = process.env.EXPO_PUBLIC_SUPPORT_EMAIL?.trim() || 'support@tavrel.example';
export const PRIVACY_EMAIL = process.env.EXPO_PUBLIC_PRIVACY_EMAIL?.trim() || 'privacy@tavrel.example';
