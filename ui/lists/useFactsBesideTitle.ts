import { useState } from 'react';
import { StyleSheet, type LayoutChangeEvent } from 'react-native';
import { space } from '@/ui/layout';

const MAX_WIDTH = '60%';

/**
 * Places facts in the top right corner of a row, beside its title. The texts below the title keep the whole width, and screen readers
 * read them before the facts, which are the last child.
 */
export function useFactsBesideTitle() {
  const [size, setSize] = useState<{ width: number; height: number }>();
  return {
    /** Leaves room for the facts. With two lines, they would otherwise cover the text below a short title. */
    titleStyle: { minHeight: size?.height, marginRight: size ? size.width + space.lg : MAX_WIDTH } as const,
    factsStyle: styles.facts,
    onFactsLayout: ({ nativeEvent }: LayoutChangeEvent) => setSize(nativeEvent.layout),
  };
}

const styles = StyleSheet.create({
  facts: { position: 'absolute', top: 0, right: 0, maxWidth: MAX_WIDTH },
});
