import { publish } from '../core/bus';
import { getSystem } from '../state/queries';
import { progressOf } from '../systems/connectSystem';
import type { PanelNotices } from './PanelNotices';
import type { LiveScreen } from './Screen';
import type { ServiceLists } from './ServiceLists';

/** The view and the zoom that an address has named. The view's layout would undo the zoom, so that one comes last. */
export class WaitingView {
  /** Stays until the view is on the screen. */
  #view: LiveScreen['view'];
  #isAskedFor = false;
  /** Whether its systems don't list it. It may come back. */
  #isMissing = false;
  #zoomedPanel: number | undefined;
  /** Whether no other panel says what the user is waiting for. */
  readonly #isAlone: boolean;

  constructor(
    { view, zoomedPanel, items }: LiveScreen,
    private readonly lists: ServiceLists,
    private readonly notices: PanelNotices,
  ) {
    this.#view = view;
    this.#zoomedPanel = zoomedPanel;
    this.#isAlone = items.length === 0;
  }

  get isWaiting(): boolean {
    return this.#view !== undefined && !this.#isAskedFor && !this.#isMissing;
  }

  get isMissing(): boolean {
    return this.#view !== undefined && this.#isMissing;
  }

  /** Puts what still waits into a screen. */
  complete(shown: LiveScreen): LiveScreen {
    return { ...shown, view: this.#view ?? shown.view, zoomedPanel: this.#zoomedPanel ?? shown.zoomedPanel };
  }

  /** Shows the view once all of its systems have listed theirs, and zooms then. */
  proceed(): void {
    if (this.#view && !this.#isAskedFor) this.#askFor(this.#view);
    if (this.isWaiting || this.#zoomedPanel === undefined) return;
    publish('zoomPanel', this.#zoomedPanel);
    this.#zoomedPanel = undefined;
  }

  /** Some view is on the screen. One that we haven't asked for is the user's choice. */
  onSet(): void {
    if (this.#isAskedFor) this.#view = undefined;
    else this.forget();
  }

  forget(): void {
    this.#view = undefined;
    this.#zoomedPanel = undefined;
  }

  #askFor({ name, systemIds }: NonNullable<LiveScreen['view']>): void {
    const systems = systemIds.flatMap((id) => getSystem(id) ?? []);
    const missing = systems.find(
      (system) => progressOf(system) !== 'loaded' || !this.lists.hasAllViewsOf(system),
    );
    this.#isMissing = false;
    if (missing) {
      if (this.#isAlone) this.notices.showProgress(0, missing);
    } else if (this.lists.hasView(name)) {
      this.#isAskedFor = true;
      if (this.#isAlone) this.notices.clear();
      publish('setView', name);
    } else {
      const [first] = systems;
      // Whoever has no log-in somewhere may see less than others, and is offered one.
      const withoutLogin = systems.find(({ server }) => !server.isLoggedIn());
      this.#isMissing = !this.#isAlone || !withoutLogin;
      const named = withoutLogin ?? first;
      if (this.#isAlone && named) this.notices.showMissing(0, named);
    }
  }
}
