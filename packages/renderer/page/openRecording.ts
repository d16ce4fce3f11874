import type { SearchSourceRange, Source } from '../index';
import { findCloudSource, logInToArchive } from './demoArchive';
import type { Site } from './findCameras';
import { openSearch } from './openSearch';
import { type Kind, offeredKinds, RECORDER_KINDS, recordedSource } from './sources';

export type Recording = {
  /** The candidates of each camera. */
  lists: Source[][];
  /** Where the web service is an older one. */
  legacySearch?: { host: string; searchId: string };
  close(): void;
};

/** Finds what a site's cameras have recorded in a range: on the recorder, or in the cloud archive. */
export async function openRecording(
  { host, server, cameras, isLegacy }: Site,
  kind: Kind | undefined,
  range: SearchSourceRange,
): Promise<Recording> {
  if (kind === 'cloud-drive-mp4') {
    await logInToArchive(host);
    const sources = await Promise.all(cameras.map((camera) => findCloudSource(camera, range)));
    return { lists: sources.map((source) => (source ? [source] : [])), close() {} };
  }
  const { id, rangesOf, close } = await openSearch(server, cameras, range);
  const lists = cameras.map((camera) =>
    offeredKinds(kind ? [kind] : RECORDER_KINDS, camera.formats).map((offered) =>
      recordedSource(offered, camera, { id, isLegacy, ranges: rangesOf(camera) }),
    ),
  );
  return { lists, legacySearch: isLegacy ? { host, searchId: id } : undefined, close };
}
