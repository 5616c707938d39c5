import { Children, type ReactElement, type ReactNode, use, useEffect, useState } from 'react';
import type { SheetPresenceProps } from '@/ui/sheets/SheetPresence';
import { CanStayOpenContext } from '@/ui/sheets/useClosing';
import { waitForModalsToClose } from '@/ui/sheets/useQueuedModal';

interface ShownSheet {
  id: number;
  sheet: ReactElement;
  isOpen: boolean;
}

/** Keeps rendering a sheet until it has closed. Dialogs and other sheets inside it close first. `useQueuedModal` explains why. */
export function SheetPresence({ children }: SheetPresenceProps) {
  const mayStay = use(CanStayOpenContext);
  const [{ given, sheets }, setShown] = useState({ given: null as ReactNode, sheets: [] as ShownSheet[] });
  if (given !== children) setShown({ given: children, sheets: updateSheets(sheets, children) });

  const closing = sheets.filter(({ isOpen }) => !isOpen).length;
  useEffect(() => {
    if (closing === 0) return undefined;
    let isCurrent = true;
    void waitForModalsToClose().then(
      () =>
        isCurrent && setShown((shown) => ({ ...shown, sheets: shown.sheets.filter(({ isOpen }) => isOpen) })),
    );
    return () => {
      isCurrent = false;
    };
  }, [closing]);

  return sheets.map(({ id, sheet, isOpen }) => (
    <CanStayOpenContext key={id} value={mayStay && isOpen}>
      {sheet}
    </CanStayOpenContext>
  ));
}

/**
 * All sheets keep their positions in the list, because moving a sheet would close it. A sheet that is opened again is added as a
 * new one, so that its form starts empty.
 */
function updateSheets(shown: readonly ShownSheet[], children: ReactNode): ShownSheet[] {
  const opened = Children.toArray(children) as ReactElement[];
  const updated = shown.map((one) => {
    const now = one.isOpen && opened.find(({ key }) => key === one.sheet.key);
    if (now) opened.splice(opened.indexOf(now), 1);
    return { ...one, sheet: now || one.sheet, isOpen: Boolean(now) };
  });
  const firstId = (shown.at(-1)?.id ?? 0) + 1;
  return [...updated, ...opened.map((sheet, index) => ({ id: firstId + index, sheet, isOpen: true }))];
}
