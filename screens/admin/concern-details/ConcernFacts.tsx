import { type ConcernDetails, getScopeLabel } from '@/screens/admin/concern-details/concernDetailsData';
import { getPrimaryName } from '@/screens/admin/shared/clients/clientNames';
import { getStatusMeta } from '@/screens/admin/shared/concerns/concernStatuses';
import {
  getConcernDirectionLabel,
  getConcernPriorityLabel,
  getConcernTitle,
  getProjectTitleLabel,
  isRaisedByAdmin,
} from '@/services/work/concerns/concernRecord';
import { useAdminAccess } from '@/session/AdminAccessProvider';
import { AdminSectionCard } from '@/ui/admin/AdminSectionCard';
import { AdminStatusBadge } from '@/ui/admin/AdminStatusBadge';
import { AttachmentField } from '@/ui/forms/AttachmentField';
import { Facts } from '@/ui/sections/Facts';
import { HeadCard } from '@/ui/sections/HeadCard';
import { LabelledRows } from '@/ui/sections/LabelledRows';
import { Text } from '@/ui/Text';
import { formatDatesIn } from '@/values/dateLabels';
import { formatWhen } from '@/values/deviceTimes';

const formatTime = (time: Date | null) => formatWhen(time) || 'No timestamp';

/** Shows who raised the concern, what it says and which work it is about. */
export function ConcernFacts({ concern, client }: ConcernDetails) {
  const maySeeContacts = useAdminAccess().hasPermission('clients_contacts');
  const { label, tone } = getStatusMeta(concern.status);
  const direction = getConcernDirectionLabel(concern.concernDirection);
  const name = getPrimaryName(client);
  const raised = formatTime(concern.createdAt);
  const scope = getScopeLabel(concern);
  const titleLabel = getProjectTitleLabel(concern);
  const message = isRaisedByAdmin(concern)
    ? { title: 'Tavrel Message', subtitle: 'Review the action request Tavrel sent to the client.' }
    : { title: 'Client Message', subtitle: 'Review the exact issue the client reported.' };
  return (
    <>
      <HeadCard
        title={getConcernTitle(concern)}
        text={[direction, name, concern.projectTitle].filter(Boolean).join(' • ')}
        badge={<AdminStatusBadge label={label} tone={tone} />}
      >
        <Facts facts={{ Client: name, Raised: raised }} />
      </HeadCard>
      <AdminSectionCard
        title="Client Details"
        subtitle="Quick identity and contact context for this concern."
      >
        <LabelledRows
          rows={{
            Company: client?.companyName || 'Not provided',
            Contact: client?.fullName || 'Not provided',
            ...(maySeeContacts && {
              Email: client?.email || 'Not provided',
              Phone: client?.phoneNumber || 'Not provided',
            }),
          }}
        />
      </AdminSectionCard>
      <AdminSectionCard {...message}>
        <Text selectable>{concern.message || 'No concern message provided.'}</Text>
        <AttachmentField attachments={concern.attachments} />
      </AdminSectionCard>
      <AdminSectionCard
        title="Concern Context"
        subtitle={
          scope
            ? 'Quick reference for the linked work items.'
            : 'This concern is intentionally scoped to the client account, not a specific project, job, or task.'
        }
      >
        <LabelledRows
          rows={{
            'Concern Scope': scope ?? 'General client concern',
            Direction: direction,
            Priority: getConcernPriorityLabel(concern.priority),
            'Due Date': concern.dueDate && formatDatesIn(concern.dueDate),
            Raised: raised,
            [titleLabel]: concern.projectTitle || 'Not linked',
            'Project Task': concern.jobTitle || 'Not linked',
            Activity: concern.taskTitle || 'Not linked',
            'Request ID': concern.requestId || 'Not linked',
            'Last Updated': formatTime(concern.lastUpdatedAt ?? concern.createdAt),
          }}
        />
      </AdminSectionCard>
    </>
  );
}
