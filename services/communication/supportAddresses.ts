/** E-mail addresses for clients who need help, or have questions about their personal data. Set when the app is built. */
export const SUPPORT_EMAIL = process.env.EXPO_PUBLIC_SUPPORT_EMAIL?.trim() || 'support@tavrel.example';
export const PRIVACY_EMAIL = process.env.EXPO_PUBLIC_PRIVACY_EMAIL?.trim() || 'privacy@tavrel.example';
