import { enableScreens } from 'react-native-screens';

export { Tabs, type BottomTabBarProps } from 'expo-router/js-tabs';

// Phones do this by themselves. In a browser the tabs left behind would only lie below the shown one, and the Tab key
// would wander through them.
enableScreens();
