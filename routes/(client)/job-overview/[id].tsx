export { ClientJobOverviewScreen as default } from '@/screens/client/job-overview/ClientJobOverviewScreen';
