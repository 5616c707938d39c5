export { redirectSystemPath } from '@/shell/startPath';
