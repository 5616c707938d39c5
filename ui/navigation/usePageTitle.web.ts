import { useEffect } from 'react';
import { useIsInFront } from '@/ui/navigation/useIsInFront';

const APP_NAME = document.title;
/** The last one is shown. */
const titles: { text: string }[] = [];

export function usePageTitle(title: string | undefined, by: 'page' | 'frame' = 'page') {
  const isInFront = useIsInFront();
  useEffect(() => {
    if (!title || !isInFront) return undefined;
    const own = { text: `${title} · ${APP_NAME}` };
    if (by === 'page') titles.push(own);
    else titles.unshift(own);
    showTitle();
    return () => {
      titles.splice(titles.indexOf(own), 1);
      showTitle();
    };
  }, [title, by, isInFront]);
}

function showTitle() {
  document.title = titles.at(-1)?.text ?? APP_NAME;
}
