import { Text } from '@/ui/Text';

/** Shown inside a card instead of an empty list. */
export function EmptyLine({ children }: { children: string }) {
  return (
    <Text kind="small" muted>
      {children}
    </Text>
  );
}
