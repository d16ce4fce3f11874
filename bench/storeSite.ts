/** What the live page shows, in the form in which it is stored. */
export type StoredView = {
  name: string;
  /** The number of panels. */
  size: number;
  items: {
    index: number;
    serverKey: string;
    item: number;
    type: number;
    digitalPtz?: { type: string; top?: number; left?: number; width?: number; height?: number };
  }[];
  audio?: { input: { serverKey: string; item: number } };
};

/** The key of a recorder of the first web service in what `storeSite` stores. */
export const serverKeyOf = (recorder: number): string => `site/${recorder}/`;

/**
 * What a user leaves behind who has added a web service or several, has all their recorders in use and, if a view is
 * given, has arranged the live page.
 */
export const documentsOf = (urls: string | readonly string[], current?: StoredView) => ({
  application: { newAppDialogDismissed: true },
  container: {
    app: { isStatsDialogConfirmed: true },
    service: {
      services: [urls].flat().map((url, index) => ({
        slug: index === 0 ? 'site' : `site${index + 1}`,
        url,
        serverDefaults: { enableAllServers: true },
      })),
    },
  },
  ...(current && { panels: { current } }),
});

/** A script that runs before a page's own, and stores these documents. */
export const storeSite = (urls: string | readonly string[], current?: StoredView): string =>
  storeDocuments(documentsOf(urls, current));

/** A script that stores each document whose key has none. */
export const storeDocuments = (documents: Readonly<Record<string, object>>): string =>
  Object.entries(documents)
    .map(([key, document]) => `localStorage.${key} ??= '${JSON.stringify(document)}';`)
    .join('\n');
