export { ProjectDetailsScreen as default } from '@/screens/client/project-details/ProjectDetailsScreen';
