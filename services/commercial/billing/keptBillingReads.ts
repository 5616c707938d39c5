import { keepBesides } from '@/records/loadedData';
import {
  getAllProjectBillingSubmissions,
  getProjectBillingCommercialRecord,
} from '@/services/commercial/billing/billingRecords';
import {
  getBillingLastActionMs,
  type ProjectBillingSummary,
} from '@/services/commercial/billing/projectBilling';

// Lists read the billing of each project one by one, and of thousands. Every billing step is noted on the project itself, so
// what was read before its last one needn't be read again.

export const readKeptCommercialRecord = keepUntilNextStep(getProjectBillingCommercialRecord);
export const readKeptSubmissions = keepUntilNextStep(getAllProjectBillingSubmissions);

function keepUntilNextStep<Answer>(read: (projectId: string) => Promise<Answer>) {
  const kept = keepBesides<string, { lastStep: number; answer: Answer }>();
  return async (projectId: string, summary: ProjectBillingSummary): Promise<Answer> => {
    const lastStep = getBillingLastActionMs(summary);
    const known = kept.get(projectId);
    if (known?.lastStep === lastStep) return known.answer;
    const answer = await read(projectId);
    kept.set(projectId, { lastStep, answer });
    return answer;
  };
}
