export { ClientOutputDetailScreen as default } from '@/screens/client/output-details/ClientOutputDetailScreen';
