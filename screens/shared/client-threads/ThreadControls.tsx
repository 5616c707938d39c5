import { THREAD_FILTERS, type ThreadChoice } from '@/screens/shared/client-threads/threadFilters';
import { ActionCard } from '@/ui/ActionCard';
import { FilterChips } from '@/ui/lists/FilterChips';
import { SearchField } from '@/ui/lists/SearchField';

interface ThreadControlsProps {
  choice: ThreadChoice;
  onChoose: (choice: ThreadChoice) => void;
  onStart: () => void;
}

/** The controls above the list of threads, for clients and administrators. */
export function ThreadControls({ choice, onChoose, onStart }: ThreadControlsProps) {
  return (
    <>
      <ActionCard icon="plus" title="Start new message" onPress={onStart} />
      <SearchField
        placeholder="Search messages..."
        value={choice.search}
        onChangeText={(search) => onChoose({ ...choice, search })}
        onClear={() => onChoose({ ...choice, search: '' })}
      />
      <FilterChips
        options={THREAD_FILTERS}
        selected={choice.filter}
        onSelect={(filter) => onChoose({ ...choice, filter })}
      />
    </>
  );
}
