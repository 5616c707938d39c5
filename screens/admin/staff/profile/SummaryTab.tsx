import { StyleSheet } from 'react-native';
import type { AttendanceDayDetail } from '@/screens/admin/staff/attendance/attendanceTable';
import { toAlarmTile, type FigureTile } from '@/screens/admin/staff/attendance/FigureTiles';
import {
  DAY_CATEGORIES,
  type AttendanceProfile,
  type AttendanceProfileTab,
} from '@/screens/admin/staff/profile/profileData';
import { useWorkspaceLayout } from '@/screens/admin/staff/workspaceLayout';
import { Card } from '@/ui/Card';
import { EqualColumns } from '@/ui/EqualColumns';
import { space } from '@/ui/layout';
import { useAppTheme } from '@/ui/theme/theme';
import { ToneText } from '@/ui/ToneText';

export interface SummaryTabProps {
  profile: AttendanceProfile;
  onOpen: (day: AttendanceDayDetail | undefined, tab: AttendanceProfileTab) => void;
}

export function SummaryTab({ profile: { summary, days, defaultDay }, onOpen }: SummaryTabProps) {
  const { colors } = useAppTheme();
  const columns = useWorkspaceLayout().attendanceCardColumns === 1 ? 2 : 4;
  const tiles: [FigureTile, AttendanceProfileTab][] = [
    [['Present', summary.presentDays, 'success'], 'present'],
    [toAlarmTile('Absent', summary.absentDays, 'danger'), 'absent'],
    [toAlarmTile('Deviations', summary.lateClockIns + summary.earlyClockOuts, 'warning'), 'deviations'],
    [toAlarmTile('Missing clock-out', summary.missingClockOuts, 'warning'), 'missing_clock_out'],
    [['Excused', summary.excusedDays], 'excused'],
    [['Completion', summary.completionRate, 'brand'], 'trend'],
    [['Avg in', summary.averageClockInLabel], 'trend'],
    [['Avg out', summary.averageClockOutLabel], 'trend'],
  ];
  return (
    <EqualColumns columns={columns} gap={space.sm}>
      {tiles.map(([[label, value, tone], tab]) => (
        <Card
          key={label}
          onPress={() =>
            onOpen(days.find(({ status }) => DAY_CATEGORIES[tab]?.matches(status)) ?? defaultDay, tab)
          }
          style={[styles.tile, { backgroundColor: colors.surface }]}
        >
          <ToneText kind="title" tone={tone}>
            {value}
          </ToneText>
          <ToneText>{label}</ToneText>
        </Card>
      ))}
    </EqualColumns>
  );
}

const styles = StyleSheet.create({ tile: { flexGrow: 1, gap: 2, borderWidth: 0 } });
