import type { Server } from '../../api-v2/Server';
import { Camera } from '../../api-v2/video/Camera';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import { ViewSlotItem } from '../../api-v2/video/viewItems';
import { subscribe } from '../core/bus';
import type { PanelItem } from '../core/records';
import { watchLive } from '../items/watchLive';
import { getLiveWish } from '../items/wish/LiveWish';
import { getSystem } from '../state/queries';
import { type AwaitedItem, state } from '../state/state';
import { followProgress, progressOf } from '../systems/progress';

/**
 * Keeps the places of systems that the user has logged out of, until they fill them with something else. The panels say nothing of it,
 * since somebody else may look at them now. What stood there is awaited once the user connects its system.
 */
export class KeptPlaces {
  readonly #places = state.keptPlaces;
  readonly #isLive = watchLive();

  /** To be made after the panels, which have to hear of everything first. */
  constructor() {
    followProgress(() => this.#bringBack());
    subscribe('modeChange', () => this.#bringBack());
    subscribe('panelAttachedItem', (changed) => this.#giveUp((panel) => panel === changed));
    subscribe('panelLayoutChanged', ({ length }) => this.#giveUp((panel) => panel >= length));
    subscribe('viewSet', () => this.#places.clear());
  }

  /** Takes what the panels have had of a system, or have waited for. */
  keep(
    server: Server,
    left: ReadonlyMap<number, PanelItem>,
    waiting: ReadonlyMap<number, AwaitedItem>,
  ): void {
    for (const [panel, item] of waiting) if (item.serverId === server.id) this.#places.set(panel, item);
    for (const [panel, item] of left) {
      const place = describe(server, panel, item);
      if (place) this.#places.set(panel, place);
    }
  }

  /** In other modes, the panels tell of what is shown there. */
  #giveUp(isMeant: (panel: number) => boolean): void {
    if (!this.#isLive()) return;
    for (const panel of [...this.#places.keys()].filter(isMeant)) this.#places.delete(panel);
  }

  #bringBack(): void {
    if (!this.#isLive()) return;
    for (const [panel, item] of [...this.#places]) {
      const system = getSystem(item.serverId);
      if (!system || ['idle', 'asking'].includes(progressOf(system))) continue;
      this.#places.delete(panel);
      getLiveWish().resume(panel, item);
    }
  }
}

function describe(server: Server, panel: number, item: PanelItem): AwaitedItem | undefined {
  if (item instanceof RecorderMap) return new ViewSlotItem(item.id, server, RecorderMap, panel);
  if (!(item instanceof Camera)) return undefined;
  const { sourceCamera, digitalPtzView: view } = item;
  const place = new ViewSlotItem(sourceCamera.id, server, Camera, panel, view?.kind);
  return Object.assign(place, { start: view?.start });
}
