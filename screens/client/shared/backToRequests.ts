import { router } from 'expo-router';

/** Takes the place of whatever was opened above the tabs: a second list would go on loading below. */
export function backToRequests() {
  router.dismissTo('/(client)/(tabs)/requests');
}
