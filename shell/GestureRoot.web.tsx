/** Browsers bring their own gestures: the package for phones would only make the first page load a third longer. */
export { View as GestureRoot } from 'react-native';
