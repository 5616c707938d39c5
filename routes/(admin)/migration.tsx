export { MigrationScreen as default } from '@/screens/admin/migration/MigrationScreen';
