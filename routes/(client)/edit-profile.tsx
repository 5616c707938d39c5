export { ClientEditProfileScreen as default } from '@/screens/client/edit-profile/ClientEditProfileScreen';
