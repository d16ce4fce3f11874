import { Server, Service } from '../../../www/scripts/api-v2';
import { findCloudSource, logInToArchive } from '../page/demoArchive';
import { openSearch } from '../page/openSearch';
import { type Camera, type Kind, recordedSource } from '../page/sources';
import type { SearchSourceRange, Source } from '../Source';

const HOUR = 3_600_000;

/** A full hour not long ago. The test room has recorded all of it but the last ten seconds of every tenth minute. */
const HOUR_START = (Math.floor(Date.now() / HOUR) - 2) * HOUR;

/** The time so many seconds into that hour. */
export const at = (seconds: number): number => HOUR_START + Math.round(seconds * 1000);

export const GAP = { start: 590, end: 600 };

export const between = (start: number, end: number): SearchSourceRange => ({
  start: new Date(at(start)),
  end: new Date(at(end)),
});

/** Opens a search of some cameras, and gives a list of one candidate for each. */
export async function findRecordings(
  cameras: readonly Camera[],
  range: SearchSourceRange,
  kind: Kind,
  isLegacy = false,
) {
  const service = new Service(cameras[0]?.host);
  service.ignoreXss = true;
  const server = new Server(service, 'Test Room', '20', true, cameras[0]?.session);
  const { id, rangesOf } = await openSearch(server, cameras, range);
  const lists = cameras.map((camera) => [
    recordedSource(kind, camera, { id, isLegacy, ranges: rangesOf(camera) }),
  ]);
  return { id, lists };
}

export async function findClips(camera: Camera, range: SearchSourceRange): Promise<Source> {
  await logInToArchive(camera.host);
  const source = await findCloudSource(camera, range);
  if (!source) throw new Error('The archive has no copy of this camera.');
  return source;
}
