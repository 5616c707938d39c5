import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function ClientDocumentDetailsScreen() {
  return <NotBuiltYet title="This document" back />;
}
