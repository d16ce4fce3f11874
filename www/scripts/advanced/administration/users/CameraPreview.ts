/*
 * Shows one camera in a panel and hands on its on-screen text over the bus. The first text
 * retrieved for the shown camera also starts a subscription on its server, unless there is one, so
 * that later changes follow. Listening and measuring last until the page's signal aborts, which
 * ends the preview as well.
 */
import { pubSubTopic } from '../../../api-v2/head/channelTypes';
import type { ItemId } from '../../../api-v2/ItemId';
import type { Camera } from '../../../api-v2/video/Camera';
import type { CameraOsdInfo } from '../../../api-v2/video/CameraOsdInfo';
import { publish, subscribe } from '../../core/bus';
import { keyIn, keyOf } from '../../items/keyOf';
import type { SubscriptionManager } from '../../systems/SubscriptionManager';
import type { ConfigPage } from '../ConfigPage';
import { PreviewPanel } from '../PreviewPanel';

type Listed = { readonly cameraId: ItemId; readonly osdInfo: CameraOsdInfo };

/** Shows which camera a name stands for, with the camera's on-screen text. */
export class CameraPreview {
  readonly #place: HTMLElement;
  readonly #panel: PreviewPanel;

  constructor(page: ConfigPage, subscriptions: SubscriptionManager, place: HTMLElement) {
    this.#place = place;
    this.#panel = new PreviewPanel(place, (camera) => `users ${keyOf(camera)}`);
    page.whileShown((until) => {
      subscribe(
        'cameraOsdRetrieved',
        (osd, camera) => {
          // Texts are retrieved for other cameras too; without a shown camera none matches.
          if (!this.#isOf(keyOf(camera))) return;
          this.#tell(osd);
          const { server } = camera;
          if (subscriptions.hasSubscriptions(server, pubSubTopic.cameraOsd)) return;
          subscriptions.subscribeFn(
            pubSubTopic.cameraOsd,
            server,
            (_subscription, list: readonly Listed[]) => {
              // Asks for the camera that is shown when the message comes, not the one that started
              // the subscription, so this goes on working when another camera of the server is
              // shown.
              const listed = list.find(({ cameraId }) => this.#isOf(keyIn(server, 'camera', cameraId)));
              if (listed) this.#tell(listed.osdInfo);
            },
          );
        },
        until,
      );
      // The panel gets its size as numbers when a camera is shown, so it has to be told when the
      // place changes.
      const observer = new ResizeObserver(() => this.#panel.resize(this.#size));
      observer.observe(place);
      until.addEventListener(
        'abort',
        () => {
          observer.disconnect();
          this.end();
        },
        { once: true },
      );
    });
  }

  get camera(): Camera | undefined {
    return this.#panel.camera;
  }

  show(camera: Camera): void {
    this.#panel.show(camera, this.#size);
  }

  get #size() {
    const { clientHeight: height, clientWidth: width } = this.#place;
    return { height, width };
  }

  end(): void {
    this.#panel.end();
  }

  #isOf(key: string): boolean {
    return this.#panel.camera !== undefined && keyOf(this.#panel.camera) === key;
  }

  #tell(osd: CameraOsdInfo): void {
    const { key, camera } = this.#panel;
    if (key && camera) publish('showOsd', key, camera.name, osd);
  }
}
