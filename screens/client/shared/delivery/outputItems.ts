import type { Row } from '@/records/storedRecords';
import { toTitleCase } from '@/values/statusWords';
import { firstText, normalizeText } from '@/values/text';

/** A row of "Reports & Files". */
export interface OutputItem {
  /** By which the page of its file finds it. */
  id: string;
  title: string;
  subtitle: string;
}

function getClientDocumentName({ title, documentName, fileName, name }: Row<'client_documents'>): string {
  return firstText(title, documentName, fileName, name, 'Client output');
}

/** Its second line is the purpose, "job_report_output" as "Job Report Output", else the description. */
export function toOutputItem(document: Row<'client_documents'>, withoutEither: string): OutputItem {
  const purpose = toTitleCase(normalizeText(document.documentPurpose));
  return {
    id: document.id,
    title: getClientDocumentName(document),
    subtitle: firstText(purpose, document.description, withoutEither),
  };
}
