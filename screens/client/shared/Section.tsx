import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { space } from '@/ui/layout';

/** One titled block of a client's page. */
export function Section({
  title,
  aside,
  children,
}: {
  title: string;
  /** At the right of the title. */
  aside?: ReactNode;
  children: ReactNode;
}) {
  return (
    <Card>
      <View style={styles.head}>
        <Text kind="heading" accessibilityRole="header" aria-level={2} style={styles.title}>
          {title}
        </Text>
        {aside}
      </View>
      {children}
    </Card>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: space.md },
  title: { flexShrink: 1 },
});
