export { DebugClientScreen as default } from '@/screens/admin/debug-client/DebugClientScreen';
