import { createContext, use, type ReactNode } from 'react';
import { SafeAreaInsetsContext, type EdgeInsets } from 'react-native-safe-area-context';

const FrameInsetsContext = createContext<Partial<EdgeInsets>>({});
const NO_INSETS: EdgeInsets = { top: 0, right: 0, bottom: 0, left: 0 };

/**
 * A navigation frame tells the screens inside it how much to keep free: 0 at an edge that the frame keeps clear itself,
 * or the height of a bar that covers them.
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

/** The space that a screen has to keep free at its edges: what its frame says, or else what the device covers. */
export function useFrameInsets(): EdgeInsets {
  return { ...useDeviceInsets(), ...use(FrameInsetsContext) };
}
