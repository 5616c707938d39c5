import { StyleSheet, View } from 'react-native';
import { Text, type TextProps } from '@/ui/Text';

export interface JoinedTextProps extends Pick<TextProps, 'kind' | 'muted'> {
  /** Short texts with " • " or " - " between them, such as "Acme • Ada Obi". */
  text: string;
}

const SEPARATORS = [' • ', ' - '];

/**
 * Short texts with separators between them. If they don't fit on one line, they wrap as a whole, and no line begins or ends with a
 * separator.
 */
export function JoinedText({ text, ...look }: JoinedTextProps) {
  const separator = SEPARATORS.find((candidate) => text.includes(candidate));
  if (!separator) return <Text {...look}>{text}</Text>;
  return (
    <View style={styles.frame}>
      <View style={styles.parts}>
        {text.split(separator).map((part, index) => (
          <View key={index} style={styles.part}>
            <Text {...look} aria-hidden maxFontSizeMultiplier={1} style={styles.separator}>
              {/* Phones would ignore an ordinary space at the end, and move the separator out of the middle. */}
              {index > 0 && separator.replaceAll(' ', '\u00a0')}
            </Text>
            <Text {...look} style={styles.text}>
              {part}
            </Text>
          </View>
        ))}
      </View>
    </View>
  );
}

const SEPARATOR_WIDTH = 18;

const styles = StyleSheet.create({
  // Each part has a separator on its left. At the beginning of a line, the separator is outside the frame, which hides it.
  frame: { maxWidth: '100%', overflow: 'hidden' },
  parts: { flexDirection: 'row', flexWrap: 'wrap', marginLeft: -SEPARATOR_WIDTH },
  part: { flexDirection: 'row', maxWidth: '100%' },
  separator: { flexShrink: 0, width: SEPARATOR_WIDTH, textAlign: 'center' },
  text: { flexShrink: 1, minWidth: 0 },
});
