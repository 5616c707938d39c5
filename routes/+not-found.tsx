export { LegacyAppHomeRedirect as default } from '@/shell/LegacyAppHomeRedirect';
