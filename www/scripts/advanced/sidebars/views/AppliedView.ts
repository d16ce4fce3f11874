import { AudioDevice } from '../../../api-v2/video/AudioDevice';
import { Camera } from '../../../api-v2/video/Camera';
import { RecorderMap } from '../../../api-v2/video/RecorderMap';
import type { View } from '../../../api-v2/video/View';
import type { ViewSlotItem } from '../../../api-v2/video/viewItems';
import { publish } from '../../core/bus';
import { ownId } from '../../core/ownId';
import type { PanelItem } from '../../core/records';
import { showDigitalView } from '../../items/digitalViews';
import { findCamera, findSystem } from '../../items/find';
import { state } from '../../state/state';
import { layoutOf } from './layoutOf';

/** A view on its way to the panels. What isn't there yet, as a microphone or a map, follows when it comes. */
export class AppliedView {
  #missing: readonly ViewSlotItem[];
  #missesSound: boolean;
  /** The cameras whose digital-PTZ views are being made, by panel. */
  readonly #waiting = new Map<number, ViewSlotItem>();

  constructor(readonly view: View) {
    const layout = layoutOf(view);
    publish('changePanelLayout', layout);
    for (let panel = 0; panel < layout.length; panel++) publish('detachItemPanel', panel);
    this.#missing = view.items.filter(
      ({ type, slotIndex }) => type && type !== AudioDevice && slotIndex < layout.length,
    );
    this.#missesSound = Boolean(view.audioInput?.id);
    publish('detachAudioInput');
    this.proceed();
  }

  /** Attaches what has come. */
  proceed(): void {
    const missing = this.#missing;
    this.#missing = [];
    this.#missing = missing.filter((item) => !this.#attach(item));
    if (this.#missesSound) this.#attachSound();
  }

  /** Asks again for the digital-PTZ views that nobody could see when they came. */
  renew(): void {
    for (const item of this.#waiting.values()) this.#attach(item);
  }

  /** Whether a panel gets just what the view has asked for. */
  isExpected(panel: number, item: PanelItem): boolean {
    const wanted = this.#waiting.get(panel);
    return (
      wanted !== undefined &&
      item instanceof Camera &&
      item !== item.sourceCamera &&
      item.sourceCamera === findCamera(wanted.server, wanted.id)
    );
  }

  /** Whether it is the view's own microphone, which an address names as well. */
  isOwnSound = ({ id, server }: AudioDevice): boolean =>
    `${id}` === `${this.view.audioInput?.id}` && server.id === this.view.audioInput?.server;

  #attach(item: ViewSlotItem): boolean {
    const { slotIndex, digitalPtzType: kind, type } = item;
    const found = type === RecorderMap ? findMapOf(item) : findCamera(item.server, item.id);
    if (!found) return false;
    if (found instanceof Camera && kind && found.digitalPtzTypes.includes(kind)) {
      this.#waiting.set(slotIndex, item);
      const origin = { view: this.view, slotIndex };
      void showDigitalView({ panel: slotIndex, camera: found, kind, origin }).then((shown) => {
        if (shown) this.#waiting.delete(slotIndex);
      });
    } else publish('attachItemPanel', slotIndex, found);
    return true;
  }

  #attachSound(): void {
    const { id, server } = this.view.audioInput ?? {};
    const input = findSystem(server ?? '')?.audio.find((listed) => `${listed.id}` === `${id}`);
    if (!input) return;
    this.#missesSound = false;
    publish('attachAudioInput', input);
  }
}

/** The maps may have been listed after another log-in than the views. */
const findMapOf = ({ id, server }: ViewSlotItem): RecorderMap | undefined =>
  state.maps.find((map) => `${map.id}` === `${id}`) ??
  state.maps.find((map) => map.server?.id === server && ownId(map.id) === ownId(id));
