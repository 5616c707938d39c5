export { ClientConcernDetailsScreen as default } from '@/screens/client/concern-details/ClientConcernDetailsScreen';
