import { Notice } from '@/ui/Notice';

/** Shows inside the form why something failed. Takes no room without a message. */
export function AuthErrorMessage({ message }: { message?: string }) {
  if (!message) return null;
  return (
    <Notice icon="alert-circle" tone="danger" style={{ marginBottom: 14 }}>
      {message}
    </Notice>
  );
}
