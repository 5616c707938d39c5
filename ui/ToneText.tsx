import { Text, type TextProps } from '@/ui/Text';
import { useAppTheme } from '@/ui/theme/theme';
import { getToneColors, type AdminTone } from '@/ui/theme/tones';

/** Text in the colour of a tone. Its `kind` defaults to "small". */
export function ToneText({ tone, kind = 'small', style, ...text }: TextProps & { tone?: AdminTone }) {
  const { colors } = useAppTheme();
  return <Text {...text} kind={kind} style={[{ color: getToneColors(tone, colors).text }, style]} />;
}
