import { Trigger } from '../../../api-v2/events/Trigger';
import { Camera } from '../../../api-v2/video/Camera';
import type { RecorderMap } from '../../../api-v2/video/RecorderMap';
import { publish, subscribe } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import '../../items/heldTriggers'; // it hears of clicks on triggers
import { keyOf } from '../../items/keyOf';
import { markedBy } from '../../items/markers';
import { StatusWatch } from '../../items/StatusWatch';
import type { Cargo } from '../../kit/drag/Cargo';
import { makeDragSource } from '../../kit/drag/makeDragSource';
import type { Rectangle, Size } from '../letterbox';
import { answerClicks } from './answerClicks';
import { listMarked } from './listMarked';
import { Marker } from './Marker';

type MarkersConfig = {
  /** The element of the panel. */
  node: HTMLElement;
  index: PanelIndex;
  /** The map as it was listed last. */
  getMap: () => RecorderMap;
  signal: AbortSignal;
};

/** All that stands on a map, over its picture. A zoom moves one element, in which everything has its place in per cent. */
export class Markers {
  readonly #config: MarkersConfig;
  /** Covers the panel, and lets through whatever is beside the items. */
  readonly #layer = document.createElement('div');
  /** Covers the whole picture, also what of it lies beyond the panel. */
  readonly #area = document.createElement('div');
  readonly #markers = new Map<string, Marker>();
  readonly #watch: StatusWatch;
  #picture: Size | undefined;
  #part: Rectangle | undefined;
  #isSeen = false;

  constructor(config: MarkersConfig) {
    this.#config = config;
    const { node, signal } = config;
    this.#layer.className = 'mapLayer';
    this.#layer.append(this.#area);
    node.append(this.#layer);
    signal.addEventListener('abort', () => {
      this.#keepFocus(this.#layer);
      this.#layer.remove();
    });
    this.#watch = new StatusWatch(
      {
        getItems: () => (this.#isSeen ? [...this.#markers.values()].map(({ item }) => item) : []),
        onStatus: (status) => {
          for (const marker of this.#markers.values()) {
            if (marker.item === status.instance) marker.setStatus(status);
          }
        },
        onUnknown: () => this.#drawStatuses(),
      },
      signal,
    );
    this.#followSystems();
    answerClicks(this.#area, signal);
    this.#letDrag();
  }

  #followSystems(): void {
    const { signal } = this.#config;
    const refresh = () => this.refresh();
    const changes = [
      'serverLoaded',
      'serverLoggedOut',
      'serverCamerasUpdated',
      'serverTriggersLoaded',
    ] as const;
    for (const name of changes) subscribe(name, refresh, signal);
    subscribe(
      'userActivatedTriggers',
      () => {
        for (const marker of this.#markers.values()) if (marker.item instanceof Trigger) marker.draw();
        this.#watch.refresh(); // or it would take a moment until the map tells of the switch
      },
      signal,
    );
    const observer = new IntersectionObserver((entries) => {
      this.#isSeen = entries.at(-1)?.isIntersecting === true;
      this.#drawStatuses();
      this.#watch.refresh();
    });
    observer.observe(this.#layer);
    signal.addEventListener('abort', () => observer.disconnect());
  }

  #letDrag(): void {
    const { index, signal } = this.#config;
    makeDragSource(
      this.#layer,
      (pressed) => {
        const element = pressed.closest<HTMLElement>('.mapItem');
        const item = markedBy(pressed);
        if (!element || !item || item instanceof Trigger) return undefined;
        const cargo: Cargo =
          item instanceof Camera
            ? { kind: 'camera', camera: item, from: index }
            : { kind: 'map', map: item, from: index };
        return {
          element,
          cargo,
          onStart: () => publish('panelDragStart', index),
          onEnd: () => publish('panelDragStop', index),
        };
      },
      { signal },
    );
  }

  /** While nobody sees the map, nobody follows how its items are. */
  #drawStatuses(): void {
    for (const marker of this.#markers.values()) {
      marker.setStatus(this.#isSeen ? this.#watch.statusOf(marker.item) : undefined);
    }
  }

  /** Comes once, when the picture is there. */
  start({ width, height }: Size): void {
    this.#picture = { width, height };
    this.refresh();
  }

  /** Shows what the latest lists say, and leaves alone what is there already. */
  refresh(): void {
    const picture = this.#picture;
    if (!picture) return;
    const gone = new Set(this.#markers.keys());
    for (const marked of listMarked(this.#config.getMap())) {
      const { info, item } = marked;
      const key = `${keyOf(item)} ${info.x} ${info.y}`; // one camera may stand at two places
      const known = this.#markers.get(key);
      gone.delete(key);
      if (known) known.update(marked, picture);
      else {
        const marker = new Marker(marked, picture, this.#watch.statusOf(item));
        this.#markers.set(key, marker);
        this.#area.append(marker.element);
      }
    }
    for (const [key, { element }] of this.#markers) {
      if (!gone.has(key)) continue;
      this.#keepFocus(element);
      element.remove();
      this.#markers.delete(key);
    }
    this.#hideOthers();
    this.#watch.refresh();
    publish('mapItemsDrawn');
  }

  /**
   * @param box where the picture lies in the panel
   * @param part what it shows there, in its own pixels
   */
  place(box: Rectangle, part: Rectangle): void {
    const picture = this.#picture;
    if (!picture) return;
    const across = box.width / part.width;
    const down = box.height / part.height;
    Object.assign(this.#area.style, {
      left: `${box.x - part.x * across}px`,
      top: `${box.y - part.y * down}px`,
      width: `${picture.width * across}px`,
      height: `${picture.height * down}px`,
    });
    this.#part = part;
    this.#hideOthers();
  }

  /** What lies beyond the part that is shown can't be reached by the keyboard either. */
  #hideOthers(): void {
    const part = this.#part;
    if (!part) return;
    for (const marker of this.#markers.values()) {
      const isHidden = !marker.isIn(part);
      if (marker.element.hidden === isHidden) continue;
      if (isHidden) this.#keepFocus(marker.element);
      marker.element.hidden = isHidden;
    }
  }

  /** Leaves the focus in the panel when what has it goes: else the next key would reach nobody. */
  #keepFocus(leaving: Element): void {
    if (leaving.contains(document.activeElement)) this.#config.node.focus({ preventScroll: true });
  }
}
