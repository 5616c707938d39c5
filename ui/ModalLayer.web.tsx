import { useCallback, useState, type CSSProperties, type KeyboardEvent } from 'react';
import { createPortal } from 'react-dom';
import type { ModalLayerProps } from '@/ui/ModalLayer';

/**
 * The browser's own modal dialog: it lies above everything opened before it, keeps the focus inside and gives it back
 * when it closes.
 */
export function ModalLayer({ visible, ...layer }: ModalLayerProps) {
  return visible ? createPortal(<OpenLayer {...layer} />, document.body) : null;
}

function OpenLayer({ name, onRequestClose, children }: Omit<ModalLayerProps, 'visible'>) {
  // A field that takes the focus by itself can do so only in an open dialog, so the content comes after it.
  const [isOpen, setOpen] = useState(false);
  const open = useCallback((dialog: HTMLDialogElement) => {
    dialog.showModal();
    if (!matchMedia('(prefers-reduced-motion: reduce)').matches) {
      dialog.animate([{ opacity: 0 }, { opacity: 1 }], { duration: 120 });
    }
    setOpen(true);
    return () => dialog.close();
  }, []);

  function closeOnEscape(event: KeyboardEvent) {
    if (event.key !== 'Escape' || event.defaultPrevented) return;
    // Left to itself the browser closes the dialog, at the second press even against the page's will.
    event.preventDefault();
    event.stopPropagation();
    onRequestClose();
  }

  return (
    <dialog
      ref={open}
      aria-label={name}
      onKeyDown={closeOnEscape}
      onCancel={(event) => {
        event.preventDefault();
        event.stopPropagation();
        onRequestClose();
      }}
      style={fullWindow}
    >
      {isOpen && children}
    </dialog>
  );
}

const fullWindow: CSSProperties = {
  position: 'fixed',
  inset: 0,
  display: 'flex',
  flexDirection: 'column',
  width: '100%',
  height: '100%',
  maxWidth: 'none',
  maxHeight: 'none',
  margin: 0,
  padding: 0,
  border: 0,
  outline: 'none',
  overflow: 'hidden',
  background: 'transparent',
};
