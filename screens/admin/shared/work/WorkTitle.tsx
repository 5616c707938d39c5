import { View } from 'react-native';
import { getWorkStatusBadge } from '@/screens/admin/shared/work/workStatus';
import { lines } from '@/ui/styles/lines';
import { Text } from '@/ui/Text';

/** The name of the project or work phase that the page shows. Its status is plain text, because the page's heading has the badge. */
export function WorkTitle({ title, subtitle, status }: { title: string; subtitle: string; status: string }) {
  return (
    <View>
      <Text kind="title" accessibilityRole="header">
        {title}
      </Text>
      <Text muted>{subtitle}</Text>
      <Text style={lines.strong}>{getWorkStatusBadge(status).label}</Text>
    </View>
  );
}
