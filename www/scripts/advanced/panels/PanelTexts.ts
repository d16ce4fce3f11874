import { pubSubTopic } from '../../api-v2/head/channelTypes';
import type { ItemId } from '../../api-v2/ItemId';
import type { Server } from '../../api-v2/Server';
import { Camera } from '../../api-v2/video/Camera';
import type { CameraOsdInfo } from '../../api-v2/video/CameraOsdInfo';
import { publish, subscribe } from '../core/bus';
import { mode } from '../core/types';
import { keyOf } from '../items/keyOf';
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

  constructor() {
    subscribe('cameraOsdRetrieved', (osd, camera) => {
      this.#settings.set(keyOf(camera.sourceCamera), osd);
      this.#tell();
    });
    subscribe('panelAttachedItem', () => this.#tell());
    subscribe('panelDetachedItem', (panel) => {
      this.#told.delete(Number(panel));
    });
    for (const name of ['panelLayoutChanged', 'serverLoaded'] as const) subscribe(name, () => this.#follow());
  }

  #tell(): void {
    if (state.modes.main === mode.configuration) return;
    this.#follow();
    for (const [panel, camera] of state.currentPanelItems.items.entries()) {
      if (!(camera instanceof Camera)) continue;
      const osd = this.#settings.get(keyOf(camera.sourceCamera));
      const text = osd && JSON.stringify([camera.name, osd]);
      if (!text || this.#told.get(panel) === text) continue;
      this.#told.set(panel, text);
      publish('showOsd', panel, camera.name, osd);
    }
  }

  /** Hears of new settings from the systems whose cameras are shown, and from no others any more. */
  #follow(): void {
    const cameras = state.currentPanelItems.items.filter((item) => item instanceof Camera);
    const servers = new Set(cameras.map(({ sourceCamera }) => sourceCamera.server));
    for (const server of this.#followed) if (!servers.has(server)) this.#subscriptions.unsubscribeFn(server);
    this.#followed = servers;
    for (const server of servers) {
      if (this.#subscriptions.hasSubscriptions(server, pubSubTopic.cameraOsd)) continue;
      this.#subscriptions.subscribeFn(pubSubTopic.cameraOsd, server, (_, listed: readonly Listed[]) => {
        for (const { cameraId, osdInfo } of listed) {
          this.#settings.set(`${server.id}/camera/${cameraId}`, osdInfo);
        }
        this.#tell();
      });
    }
  }
}
