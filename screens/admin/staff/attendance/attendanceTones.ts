import type { AttendanceDayStatus } from '@/services/staff/attendance/dayStatus';
import type { AttendanceRiskLevel, AttendanceRiskRow } from '@/services/staff/attendance/riskRows';
import type { AdminTone } from '@/ui/theme/tones';

export const ATTENDANCE_CODE_LEGEND: readonly { code: string; label: string; tone: AdminTone }[] = [
  { code: 'P', label: 'Present', tone: 'success' },
  { code: 'A', label: 'Absent', tone: 'danger' },
  { code: 'D', label: 'Deviation', tone: 'warning' },
  { code: 'M', label: 'Missing out', tone: 'warning' },
  { code: 'X', label: 'Excused', tone: 'default' },
  { code: 'C', label: 'Clocked in', tone: 'brand' },
  { code: '-', label: 'Off duty', tone: 'default' },
];

export function getDayTone({ tone }: AttendanceDayStatus): AdminTone {
  if (tone === 'active') return 'brand';
  return tone === 'muted' ? 'default' : tone;
}

export function getLocationTone(status: unknown): AdminTone {
  if (status === 'inside_office') return 'success';
  if (status === 'outside_office') return 'warning';
  return status === 'permission_denied' || status === 'unavailable' ? 'danger' : 'default';
}

const RISK_TONES: Record<AttendanceRiskLevel, AdminTone> = {
  critical: 'danger',
  needs_follow_up: 'warning',
  watch: 'brand',
  good: 'success',
};

/** Staff members without a `risk` get the badge "Good". */
export function getRiskBadge(risk: AttendanceRiskRow | undefined): { label: string; tone: AdminTone } {
  return { label: risk?.label ?? 'Good', tone: RISK_TONES[risk?.level ?? 'good'] };
}
