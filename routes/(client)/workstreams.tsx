export { ClientWorkstreamsScreen as default } from '@/screens/client/workstreams/ClientWorkstreamsScreen';
