import { useEffect, useState } from 'react';
import { useStores } from '../../../libs/useStores';
import ApplicationStore from '../../../stores/ApplicationStore';

/** Something that takes a while, and whose outcome counts only until it is given up or begun anew. */
class Attempt {
  #controller: AbortController | undefined;

  begin(): AbortSignal {
    this.giveUp();
    this.#controller = new AbortController();
    return this.#controller.signal;
  }

  giveUp(): void {
    this.#controller?.abort();
  }
}

/** An attempt that is given up when the user leaves: the component, the page or the address that it was made for. */
export function useAddressAttempt(url: string): Attempt {
  const [attempt] = useState(() => new Attempt());
  // A page that was left is still drawn while the next one loads.
  const pageId = useStores(() => ApplicationStore.getCurrentPageInfo().pageId);
  // biome-ignore lint/correctness/useExhaustiveDependencies: their change is what ends it
  useEffect(() => () => attempt.giveUp(), [attempt, pageId, url.trim()]);
  return attempt;
}
