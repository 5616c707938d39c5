import { useSyncExternalStore } from 'react';
import { View } from 'react-native';
import type { AboveKeyboardProps } from '@/ui/AboveKeyboard';

/** An area whose content ends where the on-screen keyboard begins. */
export function AboveKeyboard({ offset = 0, style, children }: AboveKeyboardProps) {
  const covered = useSyncExternalStore(subscribeToKeyboard, readCoveredHeight);
  return (
    <View
      pointerEvents="box-none"
      style={[style, covered > 0 && { paddingBottom: Math.max(covered + offset, 0) }]}
    >
      {children}
    </View>
  );
}

/** A phone's browser lays the keyboard over the page; only the visible part of the page tells of it. */
function readCoveredHeight(): number {
  const visible = window.visualViewport;
  // A zoomed page shows a part of itself as well, without any keyboard.
  if (!visible || visible.scale > 1.01) return 0;
  return Math.max(Math.round(window.innerHeight - visible.height - visible.offsetTop), 0);
}

function subscribeToKeyboard(listener: () => void) {
  const visible = window.visualViewport;
  visible?.addEventListener('resize', listener);
  visible?.addEventListener('scroll', listener);
  return () => {
    visible?.removeEventListener('resize', listener);
    visible?.removeEventListener('scroll', listener);
  };
}
