/*
 * Brings together two streams: on-screen text settings, which arrive in answers for single cameras
 * or in lists from subscribed systems, and changes to what the panels show. Both end in the same
 * update, which reads the shared state afresh, adjusts the subscriptions to the systems on view
 * and then publishes the texts that differ from the last ones told. Settings outlive their
 * subscription, so a camera that comes back has a text at once.
 */
import { pubSubTopic } from '../../api-v2/head/channelTypes';
import type { ItemId } from '../../api-v2/ItemId';
import type { Server } from '../../api-v2/Server';
import { Camera } from '../../api-v2/video/Camera';
import type { CameraOsdInfo } from '../../api-v2/video/CameraOsdInfo';
import { publish, subscribe } from '../core/bus';
import { oncePerTask } from '../core/oncePerTask';
import { mode } from '../core/types';
import { keyIn, keyOf } from '../items/keyOf';
import { getSystem } from '../state/queries';
import { state } from '../state/state';
import { SubscriptionManager } from '../systems/SubscriptionManager';

type Listed = { readonly cameraId: ItemId; readonly osdInfo: CameraOsdInfo };

/** Gives the panels the on-screen text of their cameras, whenever it is another. A digital-PTZ view has that of its camera. */
export class PanelTexts {
  /** What each system tells of its cameras, by their keys. */
  readonly #settings = new Map<string, CameraOsdInfo>();
  /** What was last told to each panel. */
  readonly #told = new Map<number, string>();
  readonly #subscriptions = new SubscriptionManager();
  #followed: ReadonlySet<Server> = new Set();
  /**
   * Handlers call this instead of the update itself, as a change of layout attaches many panels in
   * a row.
   */
  readonly #updateSoon = oncePerTask(() => this.#update());

  constructor() {
    subscribe('cameraOsdRetrieved', (osd, camera) => {
      this.#settings.set(keyOf(camera.sourceCamera), osd);
      this.#updateSoon();
    });
    subscribe('panelDetachedItem', (panel) => {
      // Without this, the same camera attached again would count as told and get no text. A panel
      // with a name becomes NaN, which matches no entry.
      this.#told.delete(Number(panel));
      this.#updateSoon();
    });
    for (const name of ['panelAttachedItem', 'modeChange', 'serverLoaded'] as const) {
      subscribe(name, () => this.#updateSoon());
    }
  }

  #update(): void {
    // The configuration counts as showing no cameras, which also ends all subscriptions.
    const isHidden = state.modes.main === mode.configuration;
    const items = isHidden ? [] : [...state.currentPanelItems.items.entries()];
    const shown = items.flatMap(([panel, camera]) => (camera instanceof Camera ? { panel, camera } : []));
    const servers = shown.map(({ camera }) => camera.sourceCamera.server);
    // Systems missing from the state are left out until a later update, such as the one after
    // 'serverLoaded'.
    this.#follow(new Set(servers.filter(({ id }) => getSystem(id))));
    for (const { panel, camera } of shown) this.#tell(panel, camera);
  }

  #tell(panel: number, { name, sourceCamera }: Camera): void {
    const osd = this.#settings.get(keyOf(sourceCamera));
    // The name is part of the comparison, so a renamed camera is told again even with equal
    // settings.
    const text = osd && JSON.stringify([name, osd]);
    if (!text || this.#told.get(panel) === text) return;
    this.#told.set(panel, text);
    publish('showOsd', panel, name, osd);
  }

  /** Hears of new settings from the systems whose cameras are shown, and from no others any more. */
  #follow(servers: ReadonlySet<Server>): void {
    for (const server of this.#followed) if (!servers.has(server)) this.#subscriptions.unsubscribeFn(server);
    this.#followed = servers;
    for (const server of servers) {
      // Every update passes here, mostly with the same servers, and must not subscribe twice.
      if (this.#subscriptions.hasSubscriptions(server, pubSubTopic.cameraOsd)) continue;
      this.#subscriptions.subscribeFn(pubSubTopic.cameraOsd, server, (_, listed: readonly Listed[]) => {
        for (const { cameraId, osdInfo } of listed) {
          // Has to give the same key as keyOf does for the source camera, or the lookup finds
          // nothing.
          this.#settings.set(keyIn(server, 'camera', cameraId), osdInfo);
        }
        this.#updateSoon();
      });
    }
  }
}
