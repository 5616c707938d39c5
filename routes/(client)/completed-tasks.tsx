export { CompletedTasksScreen as default } from '@/screens/client/completed-tasks/CompletedTasksScreen';
