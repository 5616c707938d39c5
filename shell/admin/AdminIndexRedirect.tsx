import { Redirect } from 'expo-router';

export function AdminIndexRedirect() {
  return <Redirect href="/(admin)/(tabs)/dashboard" />;
}
