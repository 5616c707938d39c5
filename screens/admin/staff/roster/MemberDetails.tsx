import type { ReactNode } from 'react';
import { useOpenMessages } from '@/screens/admin/staff/useOpenMessages';
import type { StaffOption } from '@/services/work/activities/activityReads';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { MetaChip, MetaChips } from '@/ui/MetaChip';
import { ToneText } from '@/ui/ToneText';

export interface MemberDetailsProps {
  staff: StaffOption;
  teamNames: string[] | undefined;
  onAttendance: () => void;
  /** The open work. */
  children: ReactNode;
}

/** The content of an expanded roster card. */
export function MemberDetails({ staff, teamNames, onAttendance, children }: MemberDetailsProps) {
  const { openInbox } = useOpenMessages();
  return (
    <>
      <ButtonRow>
        <Button
          small
          kind="secondary"
          icon="message-square"
          label="Message threads"
          onPress={() => openInbox({ staffId: staff.id, staffName: staff.displayName })}
        />
        <Button small kind="secondary" icon="calendar" label="Attendance" onPress={onAttendance} />
      </ButtonRow>
      <ToneText kind="eyebrow">Active work</ToneText>
      {children}
      {teamNames?.length ? (
        <>
          <ToneText kind="eyebrow">Teams</ToneText>
          <MetaChips>
            {[...new Set(teamNames)].map((name) => (
              <MetaChip key={name} icon="layers" label={name} tone="brand" />
            ))}
          </MetaChips>
        </>
      ) : null}
    </>
  );
}
