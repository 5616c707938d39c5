export { ClientOutputsScreen as default } from '@/screens/client/outputs/ClientOutputsScreen';
