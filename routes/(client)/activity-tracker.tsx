export { ClientActivityTrackerScreen as default } from '@/screens/client/activity-tracker/ClientActivityTrackerScreen';
