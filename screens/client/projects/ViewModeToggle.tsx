import { SectionStrip } from '@/ui/lists/SectionStrip';

const MODES = [
  { value: 'calendar', label: 'Calendar', icon: 'calendar' },
  { value: 'project', label: 'Projects', icon: 'folder' },
] as const;

export type TrackerViewMode = (typeof MODES)[number]['value'];

interface ViewModeToggleProps {
  mode: TrackerViewMode;
  onChange: (mode: TrackerViewMode) => void;
}

export function ViewModeToggle({ mode, onChange }: ViewModeToggleProps) {
  return <SectionStrip tabsName="View" options={MODES} selected={mode} onSelect={onChange} />;
}
