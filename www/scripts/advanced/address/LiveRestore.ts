import { Camera } from '../../api-v2/video/Camera';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import { View, ViewFolder } from '../../api-v2/video/View';
import { ViewSlotItem } from '../../api-v2/video/viewItems';
import type { SystemRecord } from '../core/records';
import { mode, panelItem } from '../core/types';
import { getLiveWish } from '../items/wish/LiveWish';
import { getSystem } from '../state/queries';
import { state } from '../state/state';
import { progressOf } from '../systems/connectSystem';
import type { Restore } from './Restore';
import type { LiveScreen, Screen } from './Screen';

/** Hands a screen of live video over to `LiveWish`, which follows by itself what comes of it. */
export class LiveRestore implements Restore {
  readonly mode = mode.live;
  readonly #screen: LiveScreen;
  readonly #view: View;

  constructor(screen: LiveScreen) {
    this.#screen = screen;
    this.#view = viewOf(screen);
  }

  /** The user may wait for other systems by now, as with a stored view. Those are no matter of the address. */
  get awaited(): (SystemRecord | undefined)[] {
    const { items, view } = state.awaited;
    const ids = [...items.values(), ...(view?.items ?? [])].map(({ serverId }) => serverId);
    return ids.filter((id) => this.#view.items.some(({ serverId }) => serverId === id)).map(getSystem);
  }

  get isWaiting(): boolean {
    // Whoever has no log-in there may see less than others.
    return this.awaited.some(
      (system) => system && !(progressOf(system) === 'loaded' && system.server.isLoggedIn()),
    );
  }

  start(): void {
    getLiveWish().show(this.#view, this.#screen.zoomedPanel);
  }

  complete(shown: Screen): Screen {
    const { systems, disconnected } = this.#screen;
    return { ...shown, systems, disconnected };
  }

  end(): void {
    getLiveWish().end();
  }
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
