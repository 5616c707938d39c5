import { Children, isValidElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { space } from '@/ui/layout';
import { EmptyLine } from '@/ui/sections/EmptyLine';
import { useAppTheme } from '@/ui/theme/theme';

export interface DividedRowsProps {
  /** Shown when there are no rows. */
  empty?: string;
  children: ReactNode;
}

/** Rows inside a card, separated by lines. */
export function DividedRows({ empty, children }: DividedRowsProps) {
  const { colors } = useAppTheme();
  const rows = Children.toArray(children).filter(isValidElement);
  if (rows.length === 0) return empty ? <EmptyLine>{empty}</EmptyLine> : null;
  return (
    <View style={styles.rows}>
      {rows.map((row, index) => (
        <View key={row.key} style={index > 0 && [styles.divided, { borderColor: colors.divider }]}>
          {row}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  rows: { gap: space.md },
  divided: { paddingTop: space.md, borderTopWidth: 1 },
});
