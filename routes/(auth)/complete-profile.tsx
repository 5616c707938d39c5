export { CompleteProfileScreen as default } from '@/screens/auth/complete-profile/CompleteProfileScreen';
