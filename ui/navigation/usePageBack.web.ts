import { useEffect, useEffectEvent } from 'react';
import { takeBack } from '@/ui/navigation/browserHistory';

export function usePageBack(isWanted: boolean, onBack: (goOn: () => void) => void) {
  const take = useEffectEvent(onBack);
  useEffect(
    () => (isWanted ? takeBack({ kind: 'page', onBack: (goOn) => take(goOn) }) : undefined),
    [isWanted],
  );
}
