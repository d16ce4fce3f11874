/*
 * Writes sites into the local storage as the application's own documents, lets its stores and
 * service initializers connect from there, and times this until the cameras of every recorder are
 * fetched. The documents must be stored before the storage is opened, because the services to
 * render are read from the store right after that.
 */
import { createRoot } from 'react-dom/client';
import ApplicationActions from '../../www/scripts/ovra.app.bundle/actions/ApplicationActions';
import ServerActions from '../../www/scripts/ovra.app.bundle/actions/ServerActions';
import { ServiceInitializer } from '../../www/scripts/ovra.app.bundle/monitors/startup/ServiceInitializer';
import APIFetchStore from '../../www/scripts/ovra.app.bundle/stores/APIFetchStore';
import ServiceStore from '../../www/scripts/ovra.app.bundle/stores/ServiceStore';
import { APIFetchState } from '../../www/scripts/ovra.app.bundle/types/APIFetchState';
import { openStorage } from '../../www/scripts/ovra.app.bundle/utils/storage/openStorage';
import type { KnownSite } from '../KnownSite';

const LOGIN = { loginType: 3, credentials: { username: 'operator', password: 'pä ss&1' } };

/**
 * The slug ties the three documents together and comes from the position in the list: recorder 20
 * of the second site gets the key "site1/20/".
 */
function createDocuments(sites: readonly KnownSite[]) {
  const named = sites.map((site, index) => ({ ...site, slug: `site${index}` }));
  return {
    container: { service: { services: named.map(({ slug, url }) => ({ slug, url, protocol: 'http' })) } },
    services: {
      services: named.map(({ slug, url }) => {
        const { hostname, port } = new URL(url);
        const address = { protocol: 'http', hostname, port: Number(port) };
        const addresses = { internal: [address], detected: [] };
        return { slug, originalAddress: address, lastAddress: address, addresses };
      }),
    },
    servers: {
      servers: named.flatMap(({ slug, recorders }) =>
        recorders.map((id) => ({ serverKey: `${slug}/${id}/`, enabled: true, ...LOGIN })),
      ),
    },
  };
}

/** Brings up web services from stored data; gives the seconds until every recorder is connected and has its cameras. */
export async function bringUp(sites: readonly KnownSite[]): Promise<number> {
  localStorage.clear();
  const documents = createDocuments(sites);
  for (const [key, document] of Object.entries(documents))
    localStorage.setItem(key, JSON.stringify(document));

  // The time includes opening the storage and the first rendering, but not writing the documents.
  const start = performance.now();
  const closeStorage = await openStorage();
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  root.render(
    ServiceStore.getServices().map((service) => <ServiceInitializer key={service.slug} service={service} />),
  );
  const recorders = documents.servers.servers.map(({ serverKey }) => serverKey);
  // Looks every 10 ms, so the result can be slightly late. Without recorders it ends at once; one
  // whose cameras never arrive keeps it waiting.
  while (!recorders.every(hasCameras)) await new Promise((resolve) => setTimeout(resolve, 10));
  const seconds = (performance.now() - start) / 1000;

  root.unmount();
  closeStorage();
  ApplicationActions.resetAllData.defer(); // behind the log-outs
  return seconds;
}

/**
 * A recorder that has no entry in the store yet counts as not ready.
 */
const hasCameras = (serverKey: string) =>
  APIFetchStore.getState()[serverKey]?.[ServerActions.FETCH_CAMERAS] === APIFetchState.success;
