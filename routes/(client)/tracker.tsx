export { ClientProjectsTab as default } from '@/screens/client/projects/ClientProjectsTab';
