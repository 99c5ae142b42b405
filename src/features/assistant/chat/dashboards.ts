import type { DashboardSection, WelcomeDashboard } from '../protocol/records';

export const NOT_READY = 'این بخش الان آماده نشد؛ کمی بعد دوباره امتحان کنید.';

const notReady = (section: DashboardSection): DashboardSection => ({
  ...section,
  status: 'timeout',
  note: NOT_READY,
});

const withSections = (
  dashboard: WelcomeDashboard,
  change: (section: DashboardSection) => DashboardSection,
): WelcomeDashboard =>
  dashboard.sections ? { ...dashboard, sections: dashboard.sections.map(change) } : dashboard;

/** What became of a section that was asked for on its own; nothing while it loads. */
export type SectionResult = WelcomeDashboard | 'failed' | undefined;

/** The dashboard with the slow sections that have come; one that did not come says so. */
export function mergeSlowSections(
  dashboard: WelcomeDashboard | undefined,
  results: Readonly<Record<string, SectionResult>>,
): WelcomeDashboard | undefined {
  return (
    dashboard &&
    withSections(dashboard, (section) => {
      const result = results[section.key];
      if (section.status !== 'slow' || !result) return section;
      const loaded =
        result === 'failed' ? undefined : result.sections?.find(({ key }) => key === section.key);
      return loaded && loaded.status !== 'slow' ? loaded : notReady(section);
    })
  );
}

/** For an answer that has ended: nothing more will come for it. */
export const endSlowSections = (dashboard: WelcomeDashboard): WelcomeDashboard =>
  withSections(dashboard, (section) => (section.status === 'slow' ? notReady(section) : section));
