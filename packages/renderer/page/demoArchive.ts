/** The cloud archive of the demo web service, for this package's page and its tests. */
import { ARCHIVE_ACCOUNT, ARCHIVE_PATH } from '../../../demo/archive/account';
import { CloudArchiveUtils } from '../../../www/scripts/ovra.app.bundle/libs/search/CloudArchiveUtils';
import { SearchPlayerSources } from '../../../www/scripts/ovra.app.bundle/libs/video/SearchPlayerSources';
import type { SearchSourceRange, Source } from '../index';
import type { Camera } from './sources';

const addressOn = (host: string) => host + ARCHIVE_PATH;

export const logInToArchive = (host: string): Promise<void> =>
  CloudArchiveUtils.login(addressOn(host), ARCHIVE_ACCOUNT.email, ARCHIVE_ACCOUNT.password);

/** The candidate for a camera's copy in the archive; none when it has none. */
export async function findCloudSource(
  { host, id, fps }: Camera,
  { start, end }: SearchSourceRange,
): Promise<Source | undefined> {
  const { cameras } = await CloudArchiveUtils.getCameras(addressOn(host));
  const copy = cameras.find(({ mac_address }) => mac_address.endsWith(`_${id}`));
  if (!copy) return undefined;
  const { items } = await CloudArchiveUtils.getMetadata(addressOn(host), copy.id, start, end);
  const ranges = items.map((clip) => ({ start: clip.start, end: clip.end, xSvClipId: clip.clipId }));
  return SearchPlayerSources.cloudDriveMP4({ id: copy.mac_address, frameRate: fps }, host, ranges);
}
