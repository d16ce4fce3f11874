/*
 * Asks a web service for its recorders and then one of them for its cameras, and reduces the
 * answer to what the page needs. The first round of questions runs side by side; the cameras have
 * to wait for it, as they are asked of a recorder it returned. A failure of any question rejects
 * the whole.
 */
import * as KZWEB2 from '../../../www/scripts/api-v2';
import { ask } from './ask';
import type { Options } from './readOptions';
import { type Camera, formatOf } from './sources';

export type ListedCamera = Camera & { name: string; formats: readonly string[] };

export type Site = {
  host: string;
  server: KZWEB2.Server;
  /** Those that offer the wanted kind. */
  cameras: ListedCamera[];
  /** Its recorded video needs a `LegacySearchPlayerGroup`. */
  isLegacy: boolean;
};

/** The cameras of a web service's first recorder that needs no log-in. */
export async function findCameras({ service: address, kind }: Options): Promise<Site> {
  const service = new KZWEB2.Service(address, '', address);
  service.ignoreXss = true;
  const [[, version], [servers]] = await Promise.all([
    ask<[string, KZWEB2.ServiceVersion, KZWEB2.ServiceVersion]>((callback) => service.version(callback)),
    ask<[KZWEB2.Server[]]>((callback) => service.getServers(callback)),
    ask<[string]>((callback) => service.getResourceKey(callback)), // a search needs it
  ]);
  // Only the first match is used; cameras of further recorders don't appear.
  const server = servers.find((listed) => listed.isPassthroughServer());
  if (!server) throw new Error('Every recorder of this web service wants a log-in.');
  const [listed] = await ask<[KZWEB2.Camera[], KZWEB2.Server]>((callback) => server.getCameras(callback));

  // Ids are compared as text, so 7 and "7" count as equal. Without a wanted kind the formats don't
  // matter here, and a camera may end up with no candidates.
  const cameras = listed
    .filter(
      ({ id, parentId, formats }) => `${id}` === `${parentId}` && (!kind || formats.includes(formatOf(kind))),
    )
    .map(({ id, name, formats, frameRate, resolution }) => ({
      host: service.url(),
      session: server.sessionId,
      id,
      name,
      formats,
      fps: frameRate > 0 ? frameRate : 1,
      ...resolution,
    }));
  // Also keeps `Grid` from dividing by zero cameras when it repeats them.
  if (cameras.length === 0) throw new Error('No camera of this web service offers that kind of video.');
  return {
    host: service.url(),
    server,
    cameras,
    isLegacy: version.lessThan(new KZWEB2.ServiceVersion(9, 7)),
  };
}
