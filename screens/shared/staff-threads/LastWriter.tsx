import { Text } from '@/ui/Text';
import { useAppTheme } from '@/ui/theme/theme';

export interface LastWriterProps {
  isAdmin: boolean;
  /** Says who wrote last, such as "Admin" or "You replied". */
  who: string;
  /** The texts after `who`, separated by dots. Empty ones are left out. */
  details: readonly (string | null | undefined)[];
}

/** Who wrote last in a thread. Only `who` has a colour: a whole line in blue or green would compete with the thread's title. */
export function LastWriter({ isAdmin, who, details }: LastWriterProps) {
  const { colors } = useAppTheme();
  return (
    <Text kind="caption" muted>
      <Text style={{ color: isAdmin ? colors.info : colors.brandDark }}>{who}</Text>
      {details.map((detail) => detail && ` · ${detail}`)}
    </Text>
  );
}
