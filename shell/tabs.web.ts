import { enableScreens } from 'react-native-screens';

export { Tabs, type BottomTabBarProps } from 'expo-router/js-tabs';

// Hides the screens of inactive tabs, as iOS and Android do by default. Otherwise the Tab key would reach their controls.
enableScreens();
