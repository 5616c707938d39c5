import { createContext, use, type ReactNode } from 'react';
import { SafeAreaInsetsContext, type EdgeInsets } from 'react-native-safe-area-context';

const FrameInsetsContext = createContext<Partial<EdgeInsets>>({});
const NO_INSETS: EdgeInsets = { top: 0, right: 0, bottom: 0, left: 0 };

/**
 * Changes how much space pages leave free at their edges. For example, a page above a tab bar needs no space at the bottom for the
 * system's navigation bar, so `bottom` is 0.
 */
export function FrameInsets({ children, ...insets }: Partial<EdgeInsets> & { children: ReactNode }) {
  return (
    <FrameInsetsContext value={{ ...use(FrameInsetsContext), ...insets }}>{children}</FrameInsetsContext>
  );
}

/** The space that notches and system bars cover. */
export function useDeviceInsets(): EdgeInsets {
  return use(SafeAreaInsetsContext) ?? NO_INSETS;
}

/** Returns the space that a page must leave free at its edges. Defaults to the space that notches and system bars cover. */
export function useFrameInsets(): EdgeInsets {
  return { ...useDeviceInsets(), ...use(FrameInsetsContext) };
}
