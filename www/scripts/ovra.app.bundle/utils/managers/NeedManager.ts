import { hurry } from '@brinmoor/chain';
import { runLater } from '../../libs/flux/runLater';
import ApplicationStore from '../../stores/ApplicationStore';

/** Has whatever is missing asked for at once when the user opens another page, which may need it. */
export class NeedManager {
  #page = getPage();
  readonly #unsubscribe = ApplicationStore.listen(() => {
    if (getPage() === this.#page) return;
    this.#page = getPage();
    runLater(() => hurry());
  });

  cleanup(): void {
    this.#unsubscribe();
  }
}

const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;
