import { isSame } from '../useStores';
import { createSubscription } from './createSubscription';
import { collectReads, isUpToDate, noteRead, type Readable, type Reads } from './reads';

/**
 * Makes a function that works its result out once for each change of what it reads, for everybody who asks. While that leads to
 * the same, they get the very same one, and whoever has selected something from it isn't called again. A live object in it counts
 * as unchanged, so whoever reads its members does so by `follow`.
 */
export function remember<Result>(select: () => Result): () => Result {
  let known: { result: Result; reads: Reads } | undefined;
  const subscriptions = new Set<ReturnType<typeof createSubscription>>();
  const source = {
    getState(): Result {
      if (known && isUpToDate(known.reads)) return known.result;
      const { result, reads } = collectReads(select);
      known = { result: known && isSame(result, known.result) ? known.result : result, reads };
      for (const { listenTo } of subscriptions) listenTo(reads); // it may have read another store this time
      return known.result;
    },
    listen(callback: () => void): () => void {
      const subscription = createSubscription();
      if (known) subscription.listenTo(known.reads);
      subscriptions.add(subscription);
      const unsubscribe = subscription.subscribe(callback);
      return () => {
        subscriptions.delete(subscription);
        unsubscribe();
      };
    },
  } satisfies Readable;
  return () => {
    noteRead(source);
    return source.getState();
  };
}
