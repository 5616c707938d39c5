/**
 * Who sends the invoices and where the money goes, fixed when the app is built. The values here are made up: no payment
 * can reach them.
 */
export const INVOICE_ISSUER_DEFAULTS = {
  vatId: process.env.EXPO_PUBLIC_INVOICE_VAT_ID?.trim() || 'VAT-0000000',
  tin: process.env.EXPO_PUBLIC_INVOICE_TIN?.trim() || '00000000-0000',
  bankName: process.env.EXPO_PUBLIC_INVOICE_BANK_NAME?.trim() || 'Example Bank',
  accountName: process.env.EXPO_PUBLIC_INVOICE_ACCOUNT_NAME?.trim() || 'Example Account (not real)',
  accountNumber: process.env.EXPO_PUBLIC_INVOICE_ACCOUNT_NUMBER?.trim() || '0000000000',
  sortCode: process.env.EXPO_PUBLIC_INVOICE_SORT_CODE?.trim() || '000000000',
  signatureName: process.env.EXPO_PUBLIC_INVOICE_SIGNATURE_NAME?.trim() || 'Example Signatory',
};
