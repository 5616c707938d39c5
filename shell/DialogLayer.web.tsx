import { useLayoutEffect, useRef } from 'react';
import type { DialogLayerProps } from './DialogLayer';
import { useAppTheme } from '@/shell/theme';
import { space } from '@/ui/layout';

/**
 * The browser's own modal dialog: it lies over open sheets, keeps the focus and the screen reader inside, and gives
 * the focus back when it closes.
 */
export function DialogLayer({ title, message, onDismiss, children }: DialogLayerProps) {
  const { colors } = useAppTheme();
  const layer = useRef<HTMLDialogElement>(null);

  useLayoutEffect(() => {
    const dialog = layer.current;
    dialog?.showModal();
    if (!matchMedia('(prefers-reduced-motion: reduce)').matches) {
      dialog?.animate([{ opacity: 0 }, { opacity: 1 }], { duration: 120 });
    }
    return () => dialog?.close();
  }, []);

  return (
    <dialog
      ref={layer}
      role="alertdialog"
      aria-label={title}
      aria-description={message}
      // A sheet below closes when it hears the key go up, so the key is answered there and goes no further.
      onKeyDown={(event) => {
        if (event.key === 'Escape') event.preventDefault();
      }}
      onKeyUp={(event) => {
        if (event.key !== 'Escape') return;
        event.stopPropagation();
        onDismiss();
      }}
      // Other ways to close, such as a phone's back gesture.
      onCancel={(event) => {
        event.preventDefault();
        onDismiss();
      }}
      onClick={(event) => {
        if (event.target === event.currentTarget) onDismiss();
      }}
      style={{
        boxSizing: 'border-box',
        width: '100vw',
        height: '100dvh',
        maxWidth: 'none',
        maxHeight: 'none',
        margin: 0,
        padding: space.xl,
        border: 0,
        display: 'flex',
        alignItems: 'center',
        justifyContent: 'center',
        background: colors.overlay,
      }}
    >
      {children}
    </dialog>
  );
}
