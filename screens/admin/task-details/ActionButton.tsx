import type { TaskAction, Workbench } from '@/screens/admin/task-details/useWorkbench';
import { Button, type ButtonProps } from '@/ui/Button';

export interface ActionButtonProps extends Omit<ButtonProps, 'to'> {
  onPress: () => void;
  bench: Workbench;
  /** The button's label while an action of that kind runs. */
  busy?: [action: TaskAction, label: string];
}

/** Starts an action on the activity: only for those who manage projects, and only while no other one runs. */
export function ActionButton({ bench, busy, label, disabled, onPress, ...button }: ActionButtonProps) {
  const isRunning = busy !== undefined && bench.running === busy[0];
  return (
    <Button
      {...button}
      label={isRunning ? busy[1] : label}
      running={isRunning}
      disabled={disabled || bench.anyBusy}
      onPress={() => bench.mayManage() && onPress()}
    />
  );
}
