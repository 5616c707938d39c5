import { CATEGORY_LOOKS } from '@/screens/client/shared/documents/categoryLooks';
import {
  type ClientDocumentCategory,
  type ClientDocumentItem,
  isCommercialCategory,
  isDeliverableCategory,
  toDocumentItem,
} from '@/screens/client/shared/documents/documentItem';

/** What an address says about a file, so that no lookup is needed. */
export interface DirectLink {
  id: string;
  title: string;
  description: string;
  url: string;
  category: string;
  context: string;
}

export function buildDirectItem(link: DirectLink): ClientDocumentItem {
  const category = Object.hasOwn(CATEGORY_LOOKS, link.category)
    ? (link.category as ClientDocumentCategory)
    : 'general';
  const title = link.title || 'Document';
  return toDocumentItem({
    id: link.id,
    title,
    description: link.description,
    category,
    fileName: title,
    fileUrl: link.url,
    projectTitle: link.context || null,
    source: category === 'broadcast' ? 'broadcast' : 'document',
    isOutput: isDeliverableCategory(category),
    isCommercial: isCommercialCategory(category),
    sourceCollection: '',
  });
}

/** The list calls a broadcast a "Company Update". */
export function getCategoryLabel({ category }: ClientDocumentItem): string {
  return category === 'broadcast' ? 'Broadcast' : CATEGORY_LOOKS[category].label;
}

export function buildContextRows(document: ClientDocumentItem): Record<string, string | null> {
  const rows = {
    Request: document.requestTitle,
    Project: document.projectTitle,
    'Work Phase': document.jobTitle,
    Activity: document.taskTitle,
    Context: document.source === 'broadcast' ? 'Broadcast update' : null,
  };
  if (Object.values(rows).some(Boolean)) return rows;
  return { Context: document.source === 'company' ? 'Company-wide document' : 'General document' };
}
