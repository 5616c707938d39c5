/** A web page can't open its browser's settings. */
export const openAppSettings = null;
