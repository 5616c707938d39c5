import { Notice } from '@/ui/Notice';

/** An error message inside a form. Renders nothing without a message. */
export function AuthErrorMessage({ message }: { message?: string }) {
  if (!message) return null;
  return (
    <Notice icon="alert-circle" tone="danger" style={{ marginBottom: 14 }}>
      {message}
    </Notice>
  );
}
