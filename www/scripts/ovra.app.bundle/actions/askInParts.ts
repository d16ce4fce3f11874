import { partition } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import type { StatusItem } from '../libs/distinctStatusItems';

type Answer = readonly [KZWEB2.ResponseStatus, KZWEB2.Status?];

/**
 * Asks for the status of items that a recorder has refused together, in ever smaller parts.
 *
 * @param refuse is told of each item that is refused alone
 * @param isForItems whether the recorder has answered for others, so that it does refuse some of these. Until it has, it may refuse
 *   whatever it is asked
 */
export async function askInParts(
  server: KZWEB2.Server,
  items: readonly StatusItem[],
  refuse: (item: StatusItem) => void,
  isForItems = false,
): Promise<[KZWEB2.ResponseStatus, KZWEB2.Status] | undefined> {
  const parts = split(items);
  const answers = await Promise.all(parts.map((part) => ask(server, part)));
  if (!isForItems && answers.every(([{ isRefused }]) => isRefused)) return undefined;
  const found = await Promise.all(
    answers.map(async ([{ isRefused }, status], index) => {
      const part = parts[index] ?? [];
      const [first, ...others] = part;
      if (!isRefused || !first) return status;
      if (others.length > 0) return (await askInParts(server, part, refuse, true))?.[1];
      refuse(first);
      return undefined;
    }),
  );
  const known = found.filter((status) => status !== undefined);
  if (known.length === 0) return undefined;
  const [cameras, triggers, maps] = [
    known.flatMap((status) => status.cameras),
    known.flatMap((status) => status.triggers),
    known.flatMap((status) => status.maps),
  ];
  return [new KZWEB2.ResponseStatus(true), new KZWEB2.Status(server, cameras, triggers, maps)];
}

/** The cameras and the rest, or halves where there is only one of the two. */
function split(items: readonly StatusItem[]): readonly (readonly StatusItem[])[] {
  const byKind = partition(items, (item) => item instanceof KZWEB2.Camera);
  if (byKind.every(({ length }) => length > 0)) return byKind;
  const half = Math.ceil(items.length / 2);
  return [items.slice(0, half), items.slice(half)];
}

const ask = (server: KZWEB2.Server, items: readonly StatusItem[]) =>
  new Promise<Answer>((resolve) => server.getStatus((...answer) => resolve(answer), items));
