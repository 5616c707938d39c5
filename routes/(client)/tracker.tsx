export { ClientTrackerScreen as default } from '@/screens/client/tracker/ClientTrackerScreen';
