const VARIANTS = {
  project: { first: 'Initiated', active: ['active', 'in_progress'], delayed: ['overdue', 'delayed'] },
  phase: { first: 'Started', active: ['in_progress'], delayed: ['overdue'] },
  activity: { first: 'Scheduled', active: ['current', 'in_progress'], delayed: ['overdue'] },
};

export type DeliveryVariant = keyof typeof VARIANTS;

export interface DeliveryStage {
  label: string;
  state: 'done' | 'current' | 'delayed' | 'ahead';
}

/** Work that is neither active nor completed is at the first stage, even when it is late. */
export function getDeliveryStages(variant: DeliveryVariant, value: string): DeliveryStage[] {
  const { first, active, delayed } = VARIANTS[variant];
  const current = value === 'completed' ? 2 : Number(active.includes(value));
  return [first, 'Active', 'Completed'].map((label, index) => {
    if (index !== current) return { label, state: index < current ? 'done' : 'ahead' };
    return { label, state: delayed.includes(value) ? 'delayed' : 'current' };
  });
}
