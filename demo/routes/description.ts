import { toUtcText } from '../dates';
import { type RouteTable, succeed } from '../http';
import { Refusal } from '../Refusal';
import type { Site } from '../Site';
import { visitorsOf } from '../visitors';

/** What the web service says about itself. */
export const descriptionRoutes = (site: Site): RouteTable => ({
  version: () => {
    if (site.isBefore('3')) throw new Refusal('Not found', 404); // they didn't know the question yet
    return { body: { version: site.version, availableVersion: site.availableVersion } };
  },

  serviceInfo: () => succeed({ name: site.name, capabilities: { pushnotifications_fcm: true } }),

  resourceKey: ({ data }) => ({
    body: data.get('output') === 'json' ? { key: site.resourceKey } : `key=${site.resourceKey}`,
  }),

  addresses: ({ incoming }) => {
    if (site.isBefore('19.5')) throw new Refusal('Not found', 404);
    const { hostname, port } = new URL(`http://${incoming.headers.host}`);
    const own = { protocol: 'http', host: hostname, port: Number(port) };
    return succeed({ addresses: { internal: [own], detected: [] } });
  },

  configUpdateStatus: (request) =>
    succeed({
      statuses: visitorsOf(site, request).map(({ recorder, s }) => ({
        sessionId: s,
        config: { lastUpdated: toUtcText(recorder.lastChange) },
      })),
    }),
});
