import { canViewCommercialData } from '@/company/access/commercialAccess';
import { subscribeCompanyScopedRecentCollection } from '@/company/companySubscriptions';
import { loadProjectBilling } from '@/screens/client/project-details/billing/billingData';
import { BillingSection } from '@/screens/client/project-details/billing/BillingSection';
import { loadProjectWorkspace } from '@/screens/client/project-details/projectData';
import {
  ProjectHead,
  ProjectSnapshot,
  RepeatingService,
} from '@/screens/client/project-details/ProjectSummary';
import { ProjectWork } from '@/screens/client/project-details/ProjectWork';
import { type CompanyLoadOptions, useCompanyLoad } from '@/screens/client/shared/company/useCompanyLoad';
import { OutputList } from '@/screens/client/shared/delivery/OutputList';
import { openTab } from '@/shell/openTab';
import { IconButton } from '@/ui/IconButton';
import { LoadView } from '@/ui/loading/LoadView';
import { NotFound } from '@/ui/loading/NotFound';
import { useLoadFailure } from '@/ui/loading/useLoadFailure';
import { useRecordId } from '@/ui/navigation/useRouteParam';
import { Notice } from '@/ui/Notice';
import { Screen } from '@/ui/Screen';
import { Section } from '@/ui/sections/Section';
import { TwoColumns } from '@/ui/TwoColumns';

const PROJECTS_TAB = '/(client)/(tabs)/projects';
const LOAD_FAILED = 'Unable to load project details right now.';

/** Reloads every 30 seconds while the page is visible, and whenever the client returns to it. */
const RELOADS: CompanyLoadOptions = {
  live: (scope, reload) => subscribeCompanyScopedRecentCollection('projects', scope, reload),
  waitWhileCovered: true,
  reloadOnReturn: true,
};

/** A project's progress, work, files and billing. */
export function ProjectDetailsScreen() {
  const id = useRecordId('id');
  const workspace = useCompanyLoad(['client-project', id], (viewer) => loadProjectWorkspace(id, viewer), {
    ...RELOADS,
    enabled: id !== '',
  });
  const seesBilling = canViewCommercialData(workspace.viewer.profile) && Boolean(workspace.data);
  const billing = useCompanyLoad(['client-project-billing', id], () => loadProjectBilling(id), {
    ...RELOADS,
    enabled: seesBilling,
  });
  useLoadFailure(workspace, 'Failed to load client project workspace:');
  useLoadFailure(billing, 'Load project billing details error:');
  const reload = () => Promise.all([workspace.reload(), seesBilling && billing.reload()]);

  return (
    <Screen
      eyebrow="Project Workspace"
      title="Project Details"
      back={PROJECTS_TAB}
      actions={<IconButton framed icon="grid" label="All projects" onPress={() => openTab(PROJECTS_TAB)} />}
      onRefresh={reload}
      refreshing={workspace.refreshing}
      wide
    >
      <LoadView
        // `LoadView` hides the notice about stale data during a refresh. Keep it visible, otherwise the page would jump.
        load={{ ...workspace, refreshing: false }}
        waiting="Loading project workspace..."
        failedText={LOAD_FAILED}
        staleText={LOAD_FAILED}
        missing={<NoProject reason={id ? 'Project details not found.' : 'Project ID is missing.'} />}
      >
        {({ summary, projectWithPlan, outputs, ...work }) => (
          <>
            <ProjectHead summary={summary} />
            <TwoColumns
              sideWidth={340}
              main={<ProjectWork summary={summary} {...work} />}
              side={
                <>
                  <ProjectSnapshot project={summary.project} />
                  {seesBilling && (
                    <BillingSection key={id} project={summary.project} load={billing} reload={reload} />
                  )}
                  <RepeatingService project={projectWithPlan} />
                  <Section title="Reports & Files">
                    <OutputList outputs={outputs} emptyText="No reports or files have been released yet." />
                  </Section>
                </>
              }
            />
          </>
        )}
      </LoadView>
    </Screen>
  );
}

function NoProject({ reason }: { reason: string }) {
  return (
    <>
      <Notice tone="danger" icon="alert-circle">
        {reason}
      </Notice>
      <NotFound title="No project found" text="The selected project could not be loaded." />
    </>
  );
}
