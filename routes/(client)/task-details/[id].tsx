export { ClientTaskDetailsScreen as default } from '@/screens/client/task-details/ClientTaskDetailsScreen';
