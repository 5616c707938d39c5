import { createContext, use, type ReactNode } from 'react';
import { SafeAreaInsetsContext, type EdgeInsets } from 'react-native-safe-area-context';

const FrameInsetsContext = createContext<Partial<EdgeInsets>>({});
const NO_INSETS: EdgeInsets = { top: 0, right: 0, bottom: 0, left: 0 };

/**
 * A navigation frame says how much the screens inside it must keep free: 0 at an edge that it keeps clear itself, the
 * height of a bar that floats over them.
 */
export function FrameInsets({ children, ...insets }: Partial<EdgeInsets> & { children: ReactNode }) {
  return (
    <FrameInsetsContext value={{ ...use(FrameInsetsContext), ...insets }}>{children}</FrameInsetsContext>
  );
}

/** What notches and system bars cover. */
export function useDeviceInsets(): EdgeInsets {
  return use(SafeAreaInsetsContext) ?? NO_INSETS;
}

/** What a screen keeps free at its edges: where its frame says nothing, what the device covers. */
export function useFrameInsets(): EdgeInsets {
  return { ...useDeviceInsets(), ...use(FrameInsetsContext) };
}
