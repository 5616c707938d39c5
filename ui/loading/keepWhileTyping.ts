import { Refusal } from '@/records/refusals';
import { hasUnsavedEntries } from '@/ui/forms/unsavedEntries';

export class DeletedWhileTypingError extends Refusal {
  constructor() {
    super(
      'This has been deleted meanwhile. What you have entered is still here, but can’t be saved any more.',
    );
  }
}

/**
 * For the load of a page with entries of its own. A record that is gone counts as a failed reload while there are unsaved
 * ones, and so the page stays with them.
 */
export function keepWhileTyping<Data>(data: Data | null): Data | null {
  if (data === null && hasUnsavedEntries()) throw new DeletedWhileTypingError();
  return data;
}
