import AsyncStorage from '@react-native-async-storage/async-storage';
import { getReactNativePersistence } from 'firebase/auth';

/** Keeps people signed in when the app is started again. */
export const authPersistence = getReactNativePersistence(AsyncStorage);
