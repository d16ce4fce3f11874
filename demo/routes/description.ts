/*
 * Answers questions about the web service itself: its version, name, key, addresses and the time
 * of each recorder's last change. Most of it is read straight from the site, which also decides by
 * its version whether some questions are known at all. The service route is the exception, as it
 * shows a page or, for administrators, carries out an action.
 */
import { requireAdministrator } from '../administration/requireAdministrator';
import { act } from '../administration/serviceActions';
import { toUtcText } from '../dates';
import { originOf, type RouteTable, succeed } from '../http';
import { showServicePage } from '../pages/servicePage';
import { Refusal } from '../Refusal';
import type { Site } from '../Site';
import type { DemoAddresses } from '../steering';
import { asStored } from '../storing';
import { visitorsOf } from '../visitors';

/** What the web service says about itself. */
export const descriptionRoutes = (site: Site): RouteTable => ({
  version: () => {
    if (site.isBefore('3')) throw new Refusal('Not found', 404); // they didn't know the question yet
    return { body: { version: site.version, availableVersion: site.availableVersion } };
  },

  service: (request) => {
    // Clients look whether the page is there, and offer it for an update.
    if (!request.data.has('action')) return showServicePage(site, request);
    // Must come before act, which would otherwise carry out the action for anybody.
    requireAdministrator(site, request);
    return act(site, request);
  },

  serviceInfo: () =>
    succeed({
      name: site.configuration.settings.basic.name,
      capabilities: { pushnotifications_fcm: site.hasFcm },
    }),

  // As text the key comes as "key=" and its value, ready to be put into a query.
  resourceKey: ({ data }) => ({
    body: data.get('output') === 'json' ? { key: site.resourceKey } : `key=${site.resourceKey}`,
  }),

  addresses: (request) => {
    if (site.isBefore('19.5')) throw new Refusal('Not found', 404);
    // Addresses set for the site win. Without them the service names the one by which this client
    // has reached it.
    return succeed({ addresses: describe(site.addresses ?? ownAddress(site, originOf(request))) });
  },

  configUpdateStatus: (request) =>
    succeed({
      statuses: visitorsOf(site, request).map(({ recorder, s }) => ({
        sessionId: s,
        config: { lastUpdated: toUtcText(asStored(recorder).lastChange) },
      })),
    }),
});

/**
 * Behind a relay only the relay's address is told, with the MAC addresses of the throttled
 * recorders; otherwise the address counts as an internal one.
 */
function ownAddress({ throughRelay, recorders }: Site, address: string): DemoAddresses {
  if (!throughRelay) return { internal: [address] };
  const throttled = recorders.filter(({ isThrottled }) => isThrottled);
  return { relay: address, throttled: throttled.map(({ macAddress }) => macAddress) };
}

/**
 * Missing lists are told as empty ones, while a missing external or relay address leaves its
 * property out.
 */
const describe = ({ internal = [], detected = [], external, relay, throttled = [] }: DemoAddresses) => ({
  internal: internal.map(readAddress),
  detected: detected.map(readAddress),
  ...(external && { external: readAddress(external) }),
  ...(relay && { relay: { address: readAddress(relay), throttled } }),
});

/** Port 0 stands for the usual one. */
function readAddress(address: string) {
  // URL gives the protocol with its colon, and an empty port if it is the scheme's default, which
  // Number turns into 0.
  const { protocol, hostname, port } = new URL(address);
  return { protocol: protocol.replace(':', ''), host: hostname, port: Number(port) };
}
