import type { ReactNode } from 'react';
import { IconButton } from '@/ui/IconButton';
import { AdminPageHeader, type AdminPageHeaderProps } from '@/ui/admin/AdminPageHeader';
import { useUnsavedEntries } from '@/ui/forms/unsavedEntries';
import { RefreshButton } from '@/ui/loading/pullToRefresh';
import type { Loaded } from '@/ui/loading/useLoad';
import { useGoBack } from '@/ui/navigation/useGoBack';

interface ClientPageHeaderProps extends Pick<AdminPageHeaderProps, 'eyebrow' | 'title' | 'subtitle'> {
  load: Pick<Loaded<unknown>, 'reload' | 'refreshing'>;
  badge?: ReactNode;
  /** Something typed into the page would be lost: the ways back ask first. */
  unsaved?: boolean;
}

/** The head of a page about one client, with the way back to the directory. */
export function ClientPageHeader({ load, badge, unsaved = false, ...texts }: ClientPageHeaderProps) {
  const goBack = useGoBack('/(admin)/(tabs)/clients');
  const leave = useUnsavedEntries(unsaved);
  return (
    <AdminPageHeader
      {...texts}
      actions={
        <>
          {badge}
          <IconButton framed icon="arrow-left" label="Back" onPress={() => leave(goBack)} />
          <RefreshButton onRefresh={load.reload} refreshing={load.refreshing} />
        </>
      }
    />
  );
}
