import { Redirect, useLocalSearchParams } from 'expo-router';

/** Older links name the task manager; an activity now has a page of its own. */
export function AdminTaskManagerRedirectScreen() {
  const { id } = useLocalSearchParams<{ id?: string | string[] }>();
  const taskId = Array.isArray(id) ? id[0] : id;
  if (!taskId) return <Redirect href="/(admin)/(tabs)/projects" />;
  return <Redirect href={{ pathname: '/(admin)/task-details/[id]', params: { id: taskId } }} />;
}
