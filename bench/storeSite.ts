/** What the live page shows, in the form in which it is stored. */
export type StoredView = {
  name: string;
  /** The number of panels. */
  size: number;
  items: { index: number; serverKey: string; item: number; type: number; digitalPtz?: { type: string } }[];
};

/** The key of a recorder in what `storeSite` stores. */
export const serverKeyOf = (recorder: number): string => `site/${recorder}/`;

/**
 * A script that runs before a page's own. It stores what a user leaves behind who has added a web service, has all its
 * recorders in use and, if a view is given, has arranged the live page.
 */
export function storeSite(url: string, current?: StoredView): string {
  const documents = {
    application: { newAppDialogDismissed: true },
    container: {
      app: { isStatsDialogConfirmed: true },
      service: { services: [{ slug: 'site', url, serverDefaults: { enableAllServers: true } }] },
    },
    ...(current && { panels: { current } }),
  };
  return Object.entries(documents)
    .map(([key, document]) => `localStorage.${key} ??= '${JSON.stringify(document)}';`)
    .join('\n');
}
