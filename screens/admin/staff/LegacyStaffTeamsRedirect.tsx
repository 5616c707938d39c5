import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function LegacyStaffTeamsRedirect() {
  return <NotBuiltYet title="Staff teams" />;
}
