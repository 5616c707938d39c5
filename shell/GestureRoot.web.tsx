/** Browsers have gestures of their own, and the package for phones would make the first page load a third longer. */
export { View as GestureRoot } from 'react-native';
