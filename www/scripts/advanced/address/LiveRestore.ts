import { Camera } from '../../api-v2/video/Camera';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import { View, ViewFolder } from '../../api-v2/video/View';
import { ViewSlotItem } from '../../api-v2/video/viewItems';
import type { SystemRecord } from '../core/records';
import { mode, panelItem } from '../core/types';
import { getLiveWish } from '../items/wish/LiveWish';
import { getSystem } from '../state/queries';
import { state } from '../state/state';
import { bringUp, progressOf } from '../systems/connectSystem';
import type { Restore } from './Restore';
import type { LiveScreen } from './Screen';

/** Connects what a screen of live video needs, and hands it over to `LiveWish`, which follows by itself what comes of it. */
export class LiveRestore implements Restore {
  readonly mode = mode.live;
  readonly #screen: LiveScreen;
  readonly #view: View;
  readonly #connected = new Set<SystemRecord>();

  constructor(screen: LiveScreen) {
    this.#screen = screen;
    this.#view = viewOf(screen);
  }

  get isWaiting(): boolean {
    // Whoever has no log-in there may see less than others.
    return listAwaited().some(
      (system) => system && !(progressOf(system) === 'loaded' && system.server.isLoggedIn()),
    );
  }

  get lacksSystem(): boolean {
    return listAwaited().includes(undefined);
  }

  start(): void {
    this.connect();
    getLiveWish().show(this.#view, this.#screen.zoomedPanel);
  }

  connect(): void {
    // The latest question for a password is on top, and so the first panel's system is asked about first.
    for (const id of [...new Set(this.#view.items.map(({ serverId }) => serverId))].reverse()) {
      const system = getSystem(id);
      if (!system || this.#connected.has(system)) continue;
      this.#connected.add(system);
      if (progressOf(system) !== 'loaded') bringUp(system, 'screen');
    }
  }

  end(): void {
    getLiveWish().end();
  }
}

/** The systems of all that is still to come, each as far as it is listed. */
function listAwaited(): (SystemRecord | undefined)[] {
  const { items, view } = state.awaited;
  return [...items.values(), ...(view?.items ?? [])].map(({ serverId }) => getSystem(serverId));
}

/** What a screen shows, in the form of a stored view. Of the systems that such a view needs, some may have no panel there. */
function viewOf({ layout, items, audioInput, view }: LiveScreen): View {
  const slots = items.map(({ panel, systemId, itemId, kind }) => {
    const type = kind === panelItem.camera ? Camera : RecorderMap;
    return new ViewSlotItem(itemId, null, type, panel, null, systemId);
  });
  const others = view?.systemIds.map((id) => new ViewSlotItem('', null, null, 0, null, id)) ?? [];
  // Its system may be listed later.
  const sound = audioInput && { id: audioInput.itemId, server: audioInput.systemId, serverInstance: null };
  const folder = view?.folderId === undefined ? null : new ViewFolder(view.folderId);
  return new View(view?.name ?? '', folder, [...slots, ...others], layout?.length, layout, -1, sound);
}
