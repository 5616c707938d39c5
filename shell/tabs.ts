export { Tabs, type BottomTabBarProps } from 'expo-router/js-tabs';
