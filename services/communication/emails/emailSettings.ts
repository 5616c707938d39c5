/**
 * What e-mails say about whoever runs the app, fixed when it is built. `webAddress` is where the app's web build is;
 * without a logo the name stands in its place.
 */
export const emailSettings = {
  webAddress: process.env.EXPO_PUBLIC_WEB_ADDRESS?.trim() || 'https://portal.tavrel.example',
  logoAddress: process.env.EXPO_PUBLIC_EMAIL_LOGO_ADDRESS?.trim() || '',
  /** The registered name that signs every e-mail. */
  companyName: process.env.EXPO_PUBLIC_COMPANY_NAME?.trim() || 'Tavrel',
};
