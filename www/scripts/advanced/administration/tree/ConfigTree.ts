import { publish, subscribe } from '../../core/bus';
import { elementOf, type NodeConfig } from '../../core/elements';
import { gather } from '../../core/gather';
import { narrowWindow } from '../../core/narrowWindow';
import { _ } from '../../core/texts';
import { mode } from '../../core/types';
import { Tree } from '../../kit/tree/Tree';
import { getLoadedSystems } from '../../state/queries';
import { state } from '../../state/state';
import { keyOfPage, type Wanted } from '../PageStack';
import { START_PAGE } from '../SystemsPanel';
import { listPages } from './listPages';

/** Leads to the administration pages, and marks the one that was asked for last. */
export class ConfigTree {
  readonly #node: HTMLElement;
  readonly #tree: Tree<Wanted>;
  /** The page that is there to be seen, by its key. */
  #shown: string | undefined;
  /** Whether there may be other pages than were drawn last. */
  #isStale = true;
  readonly #drawNowAndThen = gather(() => this.#draw());

  constructor({ node }: NodeConfig) {
    this.#node = elementOf(node);
    const element = document.createElement('div');
    element.className = 'configList';
    this.#node.append(element);
    this.#tree = new Tree(element, {
      label: _('Configuration'),
      opensToMarked: true,
      turnsByDoubleClick: true,
    });
    const followMode = () => {
      this.#node.hidden = state.modes.main !== mode.configuration;
      setTimeout(() => this.#draw()); // thousands of rows would hold up whatever else the same press changes
    };
    subscribe('modeChange', followMode);
    for (const name of [
      'serverLoaded',
      'serverLoggedOut',
      'serverCamerasLoaded',
      'serverCamerasUpdated',
      'deviceListRetrieved',
      'systemNameChanged',
    ] as const) {
      subscribe(name, () => {
        this.#isStale = true;
        this.#drawNowAndThen();
      });
    }
    subscribe('loadConfigPage', (name, systemId, parameters) => {
      this.#shown = undefined;
      this.#tree.mark(new Set([keyOfPage({ name, systemId, parameters })]));
    });
    subscribe('configPageLoaded', (name, _container, systemId, parameters) => {
      this.#shown = keyOfPage({ name, systemId, parameters });
    });
    followMode();
    this.#tree.mark(new Set([keyOfPage({ name: START_PAGE })]));
  }

  #open(wanted: Wanted): void {
    if (narrowWindow.matches) publish('toggleLeftNav', false); // the tree lies over the page
    if (keyOfPage(wanted) === this.#shown) return;
    const { name, systemId, parameters } = wanted;
    if (state.modes.isStandIn) publish('modeChange', mode.configuration); // whoever works here wants to stay
    publish('loadConfigPage', name, systemId, parameters);
  }

  #draw(): void {
    if (this.#node.hidden || !this.#isStale) return;
    this.#isStale = false;
    this.#tree.draw(listPages(getLoadedSystems(), (wanted) => this.#open(wanted)));
  }
}
