import 'react-native';

// The browser's build takes these as well; phones pass them by.
declare module 'react-native' {
  interface AccessibilityProps {
    'aria-describedby'?: string;
    'aria-invalid'?: boolean;
    'aria-level'?: number;
  }
}
