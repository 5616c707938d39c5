import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { lines } from '@/ui/styles/lines';

export interface TextWithFactsProps {
  /** Lines of text. */
  children: ReactNode;
  /** Short facts about the row, such as its date. They are on the right if there is room, and below the text otherwise. */
  facts: ReactNode;
}

/** The text of a row, with a line of facts. */
export function TextWithFacts({ children, facts }: TextWithFactsProps) {
  return (
    <View style={[lines.split, styles.row]}>
      <View style={[lines.splitTexts, styles.text]}>{children}</View>
      <View style={lines.splitEnd}>{facts}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { alignItems: 'center', rowGap: 6 },
  text: { alignSelf: 'center', gap: 2 },
});
