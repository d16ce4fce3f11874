/** The cloud archive of the demo web service, as far as this package's page and its tests need it. */
import { ARCHIVE_ACCOUNT, ARCHIVE_PATH } from '../../../demo/archive/account';
import { SearchPlayerSources } from '../../../www/scripts/ovra.app.bundle/libs/video/SearchPlayerSources';
import type { SearchSourceRange, Source } from '../index';
import type { Camera } from './sources';

async function ask<Message>(host: string, path: string, init?: RequestInit): Promise<Message> {
  const response = await fetch(`${host}${ARCHIVE_PATH}/${path}`, { credentials: 'include', ...init });
  if (!response.ok) throw new Error(`The cloud archive has answered with ${response.status}.`);
  return (await response.json()).message;
}

export async function logInToArchive(host: string): Promise<void> {
  const headers = { 'Content-Type': 'application/json' };
  await ask(host, 'users/login', { method: 'POST', headers, body: JSON.stringify(ARCHIVE_ACCOUNT) });
}

/** The candidate for a camera's copy in the archive; none when it has none. */
export async function findCloudSource(
  { host, id, fps }: Camera,
  { start, end }: SearchSourceRange,
): Promise<Source | undefined> {
  const copies = await ask<{ id: string; mac_address: string }[]>(host, 'cameras?count=256&page=1');
  const copy = copies.find(({ mac_address }) => mac_address.endsWith(`_${id}`));
  if (!copy) return undefined;
  const span = `start=${start.toISOString()}&stop=${end.toISOString()}`;
  const clips = await ask<{ id: string; metadata: string }[]>(host, `cameras/${copy.id}/archives?${span}`);
  const ranges = clips.map((clip) => {
    const { start_time, end_time } = JSON.parse(clip.metadata);
    return { start: new Date(start_time), end: new Date(end_time), xSvClipId: clip.id };
  });
  return SearchPlayerSources.cloudDriveMP4({ id: copy.mac_address, frameRate: fps }, host, ranges);
}
