import { openAppSettings } from '@/screens/staff/dashboard/attendance/openAppSettings';
import { Button } from '@/ui/Button';
import { Notice } from '@/ui/Notice';
import { Sheet } from '@/ui/sheets/Sheet';
import { Text } from '@/ui/Text';

export interface LocationPromptProps {
  message: string;
  isRetrying: boolean;
  onRetry: () => void;
  onClose: () => void;
}

export function LocationPrompt({ message, isRetrying, onRetry, onClose }: LocationPromptProps) {
  return (
    <Sheet
      visible
      kind="question"
      title="Turn on location"
      running={isRetrying}
      onClose={onClose}
      footer={
        <>
          <Button kind="quiet" label="Not now" disabled={isRetrying} onPress={onClose} />
          {openAppSettings && (
            <Button kind="secondary" label="Open Settings" disabled={isRetrying} onPress={openAppSettings} />
          )}
          <Button label="Try Again" running={isRetrying} onPress={onRetry} />
        </>
      }
    >
      <Notice icon="map-pin">{message || 'Location access is required to clock in or out.'}</Notice>
      <Text muted>
        Open your device settings, enable Location Services and allow Tavrel to use your location, then return
        and try again.
      </Text>
    </Sheet>
  );
}
