import { getMockContext } from 'expo-router/testing-library';

process.env.EXPO_ROUTER_IMPORT_MODE = 'sync';

/** The app's real routes. They are translated and loaded here, since all of that is no part of any one test's time. */
export const appRoutes = getMockContext('routes');
for (const route of appRoutes.keys()) appRoutes(route);
