import { type Fields, type RecordChange, type RecordReader, serverTime } from '@/backend/records';
import type { ClientAccessTier } from '@/company/access/accessTiers';
import { defaultRecipientCategories } from '@/company/recipients/recipientCategories';
import { buildEntry, isOwnEntry } from '@/company/recipients/recipientEntries';
import { isValidEmail } from '@/values/text';

interface Member {
  uid: string;
  email: string;
}

/** Adds a new member to the recipients of the company's e-mails, in the same way as a sign-up. */
export function buildRecipientAddition(
  records: RecordReader,
  companyId: string,
  member: Member & { fullName: string; tier: ClientAccessTier },
): RecordChange[] {
  const { uid, fullName, tier } = member;
  if (!isValidEmail(member.email)) return [];
  const entry = buildEntry({
    userId: uid,
    email: member.email,
    displayName: fullName,
    visibilityTier: tier,
    categories: defaultRecipientCategories(tier),
  });
  const changes = changeOwnEntries(records, companyId, member, entry);
  if (changes.length > 0) return changes;
  const path = `companies/${companyId}/notificationRecipients/${uid}`;
  return [{ set: path, data: { ...entry, createdAt: serverTime, updatedAt: serverTime } }];
}

/** Switches a member's e-mails on or off. Users who are no longer clients must not receive the company's quotations. */
export function buildRecipientSwitch(
  records: RecordReader,
  companyId: string,
  member: Member,
  isActive: boolean,
): RecordChange[] {
  return changeOwnEntries(records, companyId, member, { isActive });
}

/**
 * Changes the member's recipient records. Earlier versions of the app stored recipients in a list on the company record, so the
 * member's entries in this list are changed too.
 */
function changeOwnEntries(
  records: RecordReader,
  companyId: string,
  member: Member,
  change: Fields,
): RecordChange[] {
  const isOwn = (entry: unknown) => isOwnEntry(entry, member);
  const documents = records
    .list(`companies/${companyId}/notificationRecipients`)
    .filter(({ data }) => isOwn(data))
    .map(({ path }): RecordChange => ({ update: path, data: { ...change, updatedAt: serverTime } }));

  const company = records.get(`companies/${companyId}`);
  const listed = company?.data.notificationRecipients;
  if (!company || !Array.isArray(listed) || !listed.some(isOwn)) return documents;
  const updatedAt = new Date().toISOString();
  const notificationRecipients = listed.map((entry: unknown) =>
    isOwn(entry) ? { ...(entry as Fields), ...change, updatedAt } : entry,
  );
  return [...documents, { update: company.path, data: { notificationRecipients, updatedAt: serverTime } }];
}
