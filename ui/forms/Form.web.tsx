import type { FormProps } from '@/ui/forms/Form';
import { KeepsFocusOnEnter } from '@/ui/TextInput';

export function Form({ onSubmit, account, children }: FormProps) {
  return (
    <form
      // The app says in its own words what is wrong.
      noValidate
      onSubmit={(event) => {
        event.preventDefault();
        // React would hand it on to the form from which this one's dialog was opened.
        event.stopPropagation();
        onSubmit?.();
      }}
      style={{ display: 'contents' }}
    >
      {account ? <input hidden readOnly autoComplete="username" value={account} /> : null}
      <KeepsFocusOnEnter value>{children}</KeepsFocusOnEnter>
      {/* What Enter presses: the app's own buttons send no forms. Safari passes over one that isn't displayed. */}
      <input type="submit" aria-hidden tabIndex={-1} style={UNSEEN} />
    </form>
  );
}

const UNSEEN = { position: 'absolute', width: 0, height: 0, padding: 0, border: 0, opacity: 0 } as const;
