import type { BillingSubmission, ProjectCommercial } from '@/services/commercial/billing/projectCommercial';
import type { ClientDocument } from '@/services/commercial/documents/clientDocumentRecord';
import type { ProjectLike } from '@/services/commercial/projects/projectRecord';
import type { RequestCommercial } from '@/services/commercial/requests/requestCommercial';
import type { ProjectRequestLike } from '@/services/commercial/requests/requestRecord';
import type { AttendanceRecord } from '@/services/staff/attendance/attendanceRecord';
import type { StaffLocationEvent } from '@/services/staff/location/locationEventReads';
import type { AttendancePolicy } from '@/services/staff/policy/attendancePolicy';
import type { StaffTeam } from '@/services/staff/teams/teamRecord';
import type { StaffMessage } from '@/services/staff/threads/threadRecord';
import type { ScheduleTaskLike } from '@/services/work/activities/activityRecord';
import type { buildBroadcastCopy, ClientBroadcast } from '@/services/work/broadcasts/broadcastRecords';
import type { ConcernLike } from '@/services/work/concerns/concernRecord';
import type { StoredEvent } from '@/services/work/emails/leftEvents';
import type { ClientAdminMessage } from '@/services/work/messages/clientThreadRecord';
import type { NoticeLike } from '@/services/work/notices/noticeRecords';
import type { JobLike } from '@/services/work/phases/workPhaseRecord';
import type { AppAuditEvent } from '@/session/auditEvents';
import type { CompanyMemberInvite } from '@/session/company/companyInvites';
import type { NotificationRecipient } from '@/session/company/recipientEntries';
import type { AdminAccessRecord, AppUser } from '@/session/types';
import type { Loosely } from '@/values/recordShape';

/**
 * What is stored in each collection. Every field of a stored record is `unknown` until one of the readers of
 * `values/recordShape.ts` or a `normalize…` function has read it. A subcollection is named with the collection of its
 * parent. This is the only file of the session that knows the services, and only their types.
 */
export interface StoredRecords {
  account_deletion_requests: Fields<
    'targetUid' | 'targetName' | 'targetEmail' | 'status' | 'executeAfter' | 'requestedAt'
  >;
  admin_access: Loosely<AdminAccessRecord>;
  admin_notifications: Loosely<NoticeLike> & OlderNotice;
  app_audit_events: Loosely<AppAuditEvent>;
  app_settings: Loosely<AttendancePolicy>;
  client_admin_messages: Loosely<ClientAdminMessage>;
  client_broadcasts: Loosely<ClientBroadcast>;
  client_concerns: ConcernLike & OlderConcern;
  client_documents: StoredDocument;
  client_notifications: Loosely<NoticeLike> & OlderNotice;
  companies: StoredCompany;
  'companies/notificationRecipients': Loosely<NotificationRecipient>;
  company_member_invites: Loosely<CompanyMemberInvite>;
  notification_events: Loosely<StoredEvent>;
  project_requests: ProjectRequestLike & OlderRequest;
  'project_requests/commercial': Loosely<RequestCommercial>;
  project_schedules: ScheduleTaskLike & OlderActivity;
  projects: ProjectLike & OlderProject;
  'projects/billing_submissions': Loosely<BillingSubmission>;
  'projects/commercial': Loosely<ProjectCommercial>;
  'projects/jobs': JobLike & OlderPhase;
  staff_attendance: Loosely<AttendanceRecord>;
  staff_location_events: Loosely<StaffLocationEvent>;
  staff_messages: Loosely<StaffMessage> & Fields<'senderName' | 'timestamp'>;
  staff_notifications: Loosely<NoticeLike> & OlderNotice;
  staff_teams: Loosely<StaffTeam>;
  /** Some older profiles have a `displayName` in place of a `fullName`, and a `company` in place of a `companyName`. */
  users: Loosely<AppUser> & Fields<'displayName' | 'company'>;
  'users/client_documents': StoredDocument;
}

type Fields<Names extends string> = { [Name in Names]?: unknown };

type StoredCompany = Fields<
  | 'name'
  /** Only on older companies, in place of a `name`. */
  | 'companyName'
  | 'primaryContactName'
  | 'primaryContactEmail'
  | 'primaryContactPhone'
  | 'status'
  | 'notificationRecipients'
>;

/** A file that was issued to one client, or the copy of a broadcast's. */
type StoredDocument = Loosely<ClientDocument> &
  Loosely<ReturnType<typeof buildBroadcastCopy>> &
  Fields<'createdAt' | 'updatedAt' | 'legacyNestedDocumentId' | 'mirroredClientDocumentId'> &
  OlderDocument;

// Fields that nothing writes today. Screens still read them, for the older records that have them.

type OlderActivity = Fields<
  | 'name'
  | 'taskTitle'
  | 'taskStatus'
  | 'scheduleStatus'
  | 'scheduleDate'
  | 'date'
  | 'assignedToName'
  | 'assignedStaffDisplayName'
  | 'approvalStatus'
  | 'completionStatus'
  | 'awaitingApproval'
  | 'markCompletedAt'
  | 'approvedTaskReportAt'
  /** Files that were released with it. */
  | 'deliverables'
>;
type OlderPhase = Fields<'name' | 'jobTitle' | 'progress' | 'completionProgress'>;
type OlderProject = Fields<
  | 'projectName'
  | 'projectTitle'
  | 'projectType'
  | 'manualStatusOverride'
  | 'workflowStatus'
  | 'progress'
  | 'completionProgress'
  | 'startDate'
  | 'scheduledDate'
  | 'timestamp'
>;
type OlderClientName = 'submittedByName' | 'userName' | 'customerName';
type OlderRequest = Fields<
  | OlderClientName
  | 'serviceTitle'
  | 'serviceName'
  | 'serviceType'
  | 'requestStatus'
  | 'workflowStatus'
  | 'requestDate'
  | 'timestamp'
>;
type OlderConcern = Fields<
  'clientName' | OlderClientName | 'concernStatus' | 'reason' | 'submittedAt' | 'resolvedAt' | 'timestamp'
>;
type OlderNotice = Fields<
  | 'subject'
  | 'heading'
  | 'description'
  | 'text'
  | 'category'
  | 'kind'
  | 'status'
  | 'sentAt'
  | 'date'
  | 'timestamp'
>;
type OlderDocument = Fields<
  | 'name'
  | 'documentName'
  | 'taskTitle'
  | 'reference'
  | 'kind'
  | 'categoryLabel'
  | 'outputType'
  | 'url'
  | 'downloadUrl'
  | 'documentUrl'
  | 'uploadedAt'
  | 'addedAt'
  | 'releasedAt'
  | 'sentAt'
  | 'timestamp'
>;

/**
 * A company's collections as clients get them: from the server (`clientGetBusinessRecords`), or by their own queries.
 */
export interface CompanyRecords extends Pick<
  StoredRecords,
  | 'client_admin_messages'
  | 'client_concerns'
  | 'client_documents'
  | 'client_notifications'
  | 'project_requests'
  | 'project_schedules'
  | 'projects'
> {
  /** Who belongs to the company now, and what he may see. Profiles hold more than colleagues may read. */
  company_members: Fields<'fullName' | 'clientAccessTier' | 'isActive'>;
  jobs: StoredRecords['projects/jobs'];
  /** The documents under each of the company's users. */
  nested_client_documents: StoredDocument & Fields<'__sourceCollection'>;
}

/** A stored record with its id. */
export type Row<Name extends keyof StoredRecords> = WithId<StoredRecords[Name]>;
export type CompanyRow<Name extends keyof CompanyRecords> = WithId<CompanyRecords[Name]>;
export type WithId<Stored> = Stored & { id: string };

/** The name in `StoredRecords` of the collection at this path: of "projects/p1/jobs" it is "projects/jobs". */
export type CollectionAt<Path extends string> = Path extends `${infer Name}/${string}/${infer Below}`
  ? `${Name}/${CollectionAt<Below>}`
  : Path;

/** The same for a record's path. */
export type CollectionOf<Path extends string> = Path extends `${infer Name}/${string}/${infer Below}`
  ? `${Name}/${CollectionOf<Below>}`
  : Path extends `${infer Name}/${string}`
    ? Name
    : never;
