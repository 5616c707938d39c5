export { ClientHelpSupportScreen as default } from '@/screens/client/help-support/ClientHelpSupportScreen';
