/** Browsers have no alert with buttons of one's own, so the app draws it. */
export { openDialog as showAlert } from '@/shell/openDialogs';
