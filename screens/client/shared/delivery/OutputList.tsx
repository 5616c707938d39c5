import type { OutputItem } from '@/screens/client/shared/delivery/outputItems';
import { openDocument } from '@/screens/client/shared/work/workRoutes';
import { FileLink } from '@/ui/files/FileLink';
import { EmptyLine } from '@/ui/sections/EmptyLine';

/** Released files. Each row opens the page of its file. */
export function OutputList({ outputs, emptyText }: { outputs: readonly OutputItem[]; emptyText: string }) {
  if (outputs.length === 0) return <EmptyLine>{emptyText}</EmptyLine>;
  return outputs.map((output) => (
    <FileLink
      key={output.id}
      name={output.title}
      note={output.subtitle}
      onPress={() => openDocument(output.id)}
    />
  ));
}
