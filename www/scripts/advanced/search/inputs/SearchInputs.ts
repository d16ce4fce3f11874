import type { AudioDevice } from '../../../api-v2/video/AudioDevice';
import type { Camera } from '../../../api-v2/video/Camera';
import { publish, subscribe } from '../../core/bus';
import { elementOf, type NodeConfig } from '../../core/elements';
import { oncePerTask } from '../../core/oncePerTask';
import { _ } from '../../core/texts';
import { mode, type Sort } from '../../core/types';
import { inOrder } from '../../items/inOrder';
import { showThumbnails } from '../../items/showThumbnails';
import { showAlert } from '../../kit/modal/showAlert';
import { Tree } from '../../kit/tree/Tree';
import { getLoadedSystems } from '../../state/queries';
import { may } from '../../state/rights';
import { state } from '../../state/state';
import { hasSameInputs } from '../run/inputs';
import { listSelected } from '../selected';
import type { Input } from '../sourceOf';
import { drawSystem, type Interrupted, isListed } from './drawSystem';
import { adopt, choiceFor, filter, nothingTicked, press, type Ticked, without } from './ticked';

type SearchInputsConfig = NodeConfig & {
  /** The order that the user has chosen for the rows. */
  getOrder: () => Sort;
};

/**
 * The tree of cameras and microphones that a search can have. Those with a tick are in the next one, and the bold ones in the
 * present one.
 */
export class SearchInputs {
  readonly #node: HTMLElement;
  readonly #notice = document.createElement('p');
  readonly #tree: Tree<Input>;
  readonly #getOrder: () => Sort;
  /** Also what isn't listed now, such as a camera that is switched off. It may come back until the user chooses anew. */
  #ticked: Ticked = nothingTicked;
  /** In whichever mode. */
  #interrupted: Interrupted | undefined;
  readonly #redraw = oncePerTask(() => this.#draw());

  constructor({ node, getOrder }: SearchInputsConfig) {
    this.#node = elementOf(node);
    this.#getOrder = getOrder;
    this.#notice.className = 'treeNotice note';
    const element = document.createElement('div');
    this.#node.append(this.#notice, element);
    this.#tree = new Tree<Input>(element, { label: _('Search Cameras') });
    showThumbnails(this.#tree);
    this.#followSearch();
    this.#followSystems();
    this.#followSound();
    for (const name of ['modeChange', 'sidebarSectionSorted', 'systemNameChanged'] as const) {
      subscribe(name, () => this.#redraw());
    }
    this.#redraw();
  }

  #followSearch(): void {
    // Each kind of search has cameras of its own.
    subscribe('searchModeChange', () => this.#tick(this.#ticked));
    subscribe('searchInputsSelectionsUpdated', () => this.#redraw());
    // Whoever asks for a search chooses its inputs. Its answer, which may be late, changes no choice.
    const choose = (cameras: readonly Camera[], audioInputs: readonly AudioDevice[]) =>
      this.#tick(adopt(this.#ticked, state.modes.search, cameras, audioInputs));
    subscribe('retrieveSearchMetadata', (_server, cameras, audioInputs) => {
      // Who looks at another time of the same search, as by a zoom, may have chosen the next one already.
      const { searched } = state;
      if (!searched || !hasSameInputs(searched, { cameras, audioInputs })) choose(cameras, audioInputs);
    });
    subscribe('setSearchInputs', choose);
    subscribe('tickSearchInputs', choose);
  }

  #followSystems(): void {
    for (const name of ['serverCamerasUpdated', 'serverCamerasLoaded', 'serverAudioInputsLoaded'] as const) {
      subscribe(name, () => this.#tick(this.#ticked));
    }
    subscribe('serverLoggedOut', ({ server }) => this.#tick(without(this.#ticked, server)));
    subscribe('loadedServersChanged', () => this.#redraw());
  }

  #followSound(): void {
    const note = (interrupted?: Interrupted) => {
      this.#interrupted = interrupted;
      this.#redraw();
    };
    subscribe('audioInputInterrupted', (input, reason) => note({ input, reason }));
    subscribe('audioInputAttached', () => note());
    subscribe('audioInputDetached', () => note());
  }

  #press(inputs: readonly Input[]): void {
    const { ticked, isFull } = press(filter(this.#ticked, isListed), state.modes.search, inputs);
    if (isFull) showAlert(_('You can only search up to 16 inputs.'));
    this.#tick(ticked);
  }

  #tick(ticked: Ticked): void {
    this.#ticked = ticked;
    this.#redraw();
    const { cameras, audioInputs } = choiceFor(filter(ticked, isListed), state.modes.search);
    publish('searchInputsSelected', [...cameras], [...audioInputs]);
  }

  #draw(): void {
    this.#node.hidden = state.modes.main !== mode.search;
    if (this.#node.hidden) return;
    const order = this.#getOrder();
    const compare = inOrder(order);
    const systems = getLoadedSystems()
      .filter(({ server }) => may('search', server))
      .toSorted((one, other) => compare(one.server, other.server));
    const kind = state.modes.search;
    const ticked = filter(this.#ticked, isListed);
    // A search has one system: the others wait until no camera of it is ticked.
    const searched = ticked[kind][0]?.server;
    const holder = systems.find(({ server }) => server.id === searched?.id);
    const rows = systems.map((system) =>
      drawSystem(system, {
        order,
        kind,
        ticked,
        searched: listSelected(),
        interrupted: this.#interrupted?.input === state.audioInput ? this.#interrupted : undefined,
        isLocked: holder !== undefined && holder !== system,
        onPress: (inputs) => this.#press(inputs),
      }),
    );
    this.#tree.draw(rows);
    this.#notice.textContent = rows.length === 0 && !state.WSConnecting ? _('No available Cameras') : '';
  }
}
