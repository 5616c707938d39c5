/** Only phones need the gesture package. In browsers, it would make the first page take a third longer to load. */
export { View as GestureRoot } from 'react-native';
