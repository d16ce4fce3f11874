import type { ServerDetailInfo } from './ServerDetailInfo';

/**
 * A recorder as its web service lists it: the serial number tells which one it is, and the id only where it is listed. That is empty
 * where an earlier version hasn't kept it.
 */
export type ListedRecorder = { id: string; serial: string };

/** Scripts read these types too, so nothing here may need a browser, as a whole `Server` does. */
type Listed = { readonly id: string; readonly detailInfo: ServerDetailInfo | null };

export const getRecorders = (servers: readonly Listed[]): readonly ListedRecorder[] =>
  servers.flatMap(({ id, detailInfo }) => (detailInfo?.serialNo ? { id, serial: detailInfo.serialNo } : []));

/**
 * The new ids of recorders that a web service lists under other ones than before, by the old ones. Whichever has lost its id to one of
 * them, and is listed no more, gets its serial number in place of an id: there it waits until it is listed again.
 */
export function findNewIds(
  known: readonly ListedRecorder[],
  listed: readonly ListedRecorder[],
): ReadonlyMap<string, string> {
  const moved = known.flatMap(({ id, serial }): [string, string][] => {
    const [now, ...others] = listed.filter((each) => each.serial === serial);
    const isTheOne = others.length === 0 && known.filter((each) => each.serial === serial).length === 1;
    return now && now.id !== id && id !== '' && isTheOne ? [[id, now.id]] : [];
  });
  const ids = new Map(moved);
  const taken = new Set(ids.values());
  const pushedOut = known.filter(({ id }) => taken.has(id) && !ids.has(id));
  return new Map([...ids, ...pushedOut.map(({ id, serial }) => [id, serial] as const)]);
}
