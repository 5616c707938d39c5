import { reloadApp } from '@/shell/missingParts.web';

/** The router remembers a page's failed import until a reload, and after a new build the old files are gone. */
export const retryPage = reloadApp;
