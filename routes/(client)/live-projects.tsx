export { LiveProjectsScreen as default } from '@/screens/client/live-projects/LiveProjectsScreen';
