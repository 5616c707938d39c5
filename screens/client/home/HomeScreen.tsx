import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function HomeScreen() {
  return <NotBuiltYet title="Your home page" />;
}
