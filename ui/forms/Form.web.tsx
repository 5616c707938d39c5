import type { FormProps } from '@/ui/forms/Form';
import { KeepsFocusOnEnter } from '@/ui/TextInput';

export function Form({ onSubmit, account, children }: FormProps) {
  return (
    <form
      // The app shows its own messages about wrong entries.
      noValidate
      onSubmit={(event) => {
        event.preventDefault();
        // Otherwise React passes the event to the form from which this one's dialog was opened.
        event.stopPropagation();
        onSubmit?.();
      }}
      style={{ display: 'contents' }}
    >
      {account ? <input hidden readOnly autoComplete="username" value={account} /> : null}
      <KeepsFocusOnEnter value>{children}</KeepsFocusOnEnter>
      {/* Enter presses this one: the app's own buttons don't send forms. Safari ignores one that isn't displayed. */}
      <input type="submit" aria-hidden tabIndex={-1} style={UNSEEN} />
    </form>
  );
}

const UNSEEN = { position: 'absolute', width: 0, height: 0, padding: 0, border: 0, opacity: 0 } as const;
