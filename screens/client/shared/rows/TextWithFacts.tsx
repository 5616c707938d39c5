import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { space } from '@/ui/layout';
import { useAppTheme } from '@/ui/theme/theme';

export interface TextWithFactsProps {
  /** Lines of text. */
  children: ReactNode;
  /** Short facts about the row, such as its date. */
  facts: ReactNode;
}

/** The text of a row, with facts below it. In wide windows, the facts are on the right, so that the row is low. */
export function TextWithFacts({ children, facts }: TextWithFactsProps) {
  const { isWide } = useAppTheme();
  return (
    <View style={isWide ? styles.beside : styles.below}>
      <View style={[styles.text, isWide && styles.rest]}>{children}</View>
      {facts}
    </View>
  );
}

const styles = StyleSheet.create({
  below: { gap: 6 },
  beside: { flexDirection: 'row', alignItems: 'center', gap: space.lg },
  text: { gap: 2 },
  rest: { flex: 1, minWidth: 0 },
});
