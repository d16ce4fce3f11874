import type * as KZWEB2 from '../../api-v2';
import { distinctStatusItems, type StatusItem } from '../libs/distinctStatusItems';

/** Milliseconds for which an item is left out that its recorder has refused: it may know it again. */
const REFUSAL_TIME = 60_000;

/** When each was refused last. */
const refusals = new WeakMap<StatusItem, number>();

const isRefused = (item: StatusItem) =>
  performance.now() - (refusals.get(item) ?? Number.NEGATIVE_INFINITY) < REFUSAL_TIME;

/**
 * Asks what the items report, each of them once. For a single one that has been deleted, a recorder may refuse them all. Then that one
 * is looked for, and the others are known all the same.
 */
export function askForStatus(
  server: KZWEB2.Server,
  items: readonly object[],
  callback: KZWEB2.Callback<[KZWEB2.Status]>,
): void {
  const asked = distinctStatusItems(items).filter((item) => !isRefused(item));
  server.getStatus((status, ...results) => {
    const fail = () => callback(status, ...results);
    if (!status.isRefused || asked.length < 2) return fail();
    const refuse = (item: StatusItem) => refusals.set(item, performance.now());
    import('./askInParts')
      .then(({ askInParts }) => askInParts(server, asked, refuse))
      .then((answer) => (answer ? callback(...answer) : fail()), fail);
  }, asked);
}
