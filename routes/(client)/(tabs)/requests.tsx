export { RequestsScreen as default } from '@/screens/client/requests/RequestsScreen';
