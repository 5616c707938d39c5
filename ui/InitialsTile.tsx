import { StyleSheet, View } from 'react-native';
import { radius, TOUCH_SIZE } from '@/ui/layout';
import { Text } from '@/ui/Text';
import { useAppTheme } from '@/ui/theme/theme';
import { type AdminTone, getToneColors } from '@/ui/theme/tones';
import { getInitials } from '@/values/initials';

export interface InitialsTileProps {
  name: string;
  /** How many letters to show if the name is a single word. Defaults to 2. */
  singleWordLetters?: 1 | 2;
  /** Defaults to "brand". */
  tone?: AdminTone;
  round?: boolean;
}

/** The initials of a company or a person, at the start of a row beside the name. */
export function InitialsTile({ name, singleWordLetters, tone = 'brand', round = false }: InitialsTileProps) {
  const { colors } = useAppTheme();
  const { bg, text } = getToneColors(tone, colors);
  return (
    <View aria-hidden style={[styles.tile, round && styles.round, { backgroundColor: bg }]}>
      <Text style={[styles.letters, { color: text }]}>{getInitials(name, singleWordLetters)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  tile: {
    width: TOUCH_SIZE,
    height: TOUCH_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
  },
  round: { borderRadius: radius.round },
  letters: { fontWeight: '700' },
});
