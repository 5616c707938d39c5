export { ScheduledTasksScreen as default } from '@/screens/client/scheduled-tasks/ScheduledTasksScreen';
