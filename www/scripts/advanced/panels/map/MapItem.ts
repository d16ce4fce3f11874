/*
 * Draws a map's picture on the panel's canvas and has its markers laid over it. Messages drive it:
 * a listing may start a load, a loaded picture is taken together with the pins that belong to it,
 * and digital PTZ chooses the part on show. Picture and markers are placed in one drawing step,
 * from the same box and part, which keeps them aligned. What digital PTZ asks for while there is
 * no picture is kept as a wish and granted when one arrives.
 */
import { formatString } from '@brinmoor/localization/formatString';
import { endingWith } from '@brinmoor/renderer/endingWith';
import { Trigger } from '../../../api-v2/events/Trigger';
import type { Server } from '../../../api-v2/Server';
import { DigitalPtzRectangle } from '../../../api-v2/video/DigitalPtzRectangle';
import { RecorderMap } from '../../../api-v2/video/RecorderMap';
import { publish, subscribe } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import type { PanelItem, SystemRecord } from '../../core/records';
import { _ } from '../../core/texts';
import { findReloaded } from '../../items/findReloaded';
import { markedBy } from '../../items/markers';
import { getLoadedSystems } from '../../state/queries';
import { state } from '../../state/state';
import { fitInto, type Rectangle, type Size } from '../letterbox';
import type { ShownItem, ShownItemConfig } from '../ShownItem';
import { fetchPicture } from './fetchPicture';
import { isSamePlan } from './isSamePlan';
import { Markers } from './Markers';

/**
 * The room until setPosition is called. Nothing fits into it, so a picture that comes earlier
 * isn't painted yet.
 */
const nowhere: Size = { width: 0, height: 0 };

/** A part may have been chosen in an earlier, larger picture. */
const liesIn = (picture: Size, { x, y, width, height }: Rectangle): boolean =>
  x + width <= picture.width && y + height <= picture.height;

/**
 * Shows a map in a panel, with the cameras, soft triggers and further maps on it, and keeps the part of its picture that
 * digital PTZ has chosen.
 */
export class MapItem implements ShownItem {
  readonly #config: ShownItemConfig<RecorderMap>;
  /**
   * Aborted when the item leaves its panel, which ends the subscriptions made with its signal.
   */
  readonly #leaving = new AbortController();
  readonly #markers: Markers;
  /** As it was listed last. */
  #map: RecorderMap;
  /** The one whose pins are shown: new ones wait for the picture to which they belong. */
  #plan: RecorderMap;
  /**
   * Owned by this item, which has to close it before letting go of it, since a bitmap may hold a
   * lot of memory.
   */
  #picture: ImageBitmap | undefined;
  /** The picture that is on its way. */
  #loading: AbortController | undefined;
  /** The system that has deleted the map. */
  #missingOn: Server | undefined;
  /**
   * Whether the panel's text is a complaint from here, which the next picture has to wipe.
   */
  #hasComplained = false;
  #room = nowhere;
  /** What is shown of the picture, in its pixels. Without it, all is, and digital PTZ is off. */
  #part: DigitalPtzRectangle | undefined;
  /** Digital PTZ that waits for the picture, with the part that it is to show, if one is known. */
  #wish: { readonly part?: DigitalPtzRectangle } | undefined;

  constructor(config: ShownItemConfig<RecorderMap>) {
    this.#config = config;
    this.#map = this.#plan = config.item;
    const { index, node } = config;
    const { signal } = this.#leaving;
    this.#markers = new Markers({ node, index, getMap: () => this.#plan, signal });
    publish('setTextOsd', index, '');
    this.#followMessages();
    // The map may have been deleted before it got here. If no loaded system can tell, it isn't
    // marked as missing, and its picture is tried anyway.
    if (!findReloaded(this.#map, state.maps)) this.#onMissing(getLoadedSystems());
    if (!this.#missingOn) void this.#load();
  }

  #followMessages(): void {
    const { signal } = this.#leaving;
    const isMine = (panel: PanelIndex) => panel === this.#config.index;
    subscribe('createMapDigitalPtz', (panel, map) => isMine(panel) && this.#startPtz(map), signal);
    subscribe(
      'updateMapDigitalPtz',
      (panel, map, part) => isMine(panel) && this.#showPart(map, part),
      signal,
    );
    subscribe('destroyMapDigitalPtz', (panel) => isMine(panel) && this.#endPtz(), signal);
    subscribe('serverMapsLoaded', (asked, maps) => this.#onListed(asked, maps), signal);
    subscribe('systemNameChanged', () => this.#explainAbsence(), signal);
  }

  #onListed(asked: readonly SystemRecord[], maps: readonly RecorderMap[]): void {
    const listed = findReloaded(this.#map, maps);
    if (listed) {
      // A map that comes back needs a load even if its plan is the same, because its picture was
      // closed when it went missing.
      const isChanged = this.#missingOn !== undefined || !isSamePlan(listed, this.#map);
      this.#map = listed;
      this.#missingOn = undefined;
      // Without a change, the new listing serves as the plan at once, but not during a load: the
      // pins on show then still belong to the old picture.
      if (isChanged) void this.#load();
      else if (!this.#loading) this.#plan = listed;
    } else this.#onMissing(asked);
    this.#markers.refresh();
  }

  /** Only a system that was asked for its maps can have deleted one. */
  #onMissing(asked: readonly SystemRecord[]): void {
    const { servers } = this.#map;
    const system = asked.find(({ server }) => servers.some(({ id }) => id === server.id));
    if (this.#missingOn || !system) return;
    this.#missingOn = system.server;
    // Taken out beforehand, because clearing ends digital PTZ and forgets the part. As a wish, it
    // is then shown again if the map returns.
    const part = this.#part;
    this.#clear();
    if (part) this.#wish = { part }; // it may come back
    // The markers read the plan, so an empty one takes the old pins away.
    this.#plan = new RecorderMap();
    this.#explainAbsence();
  }

  #explainAbsence(): void {
    const system = this.#missingOn;
    if (system) this.#complain(formatString(_('Not available on {0}.'), [system.name]));
  }

  #complain(text: string): void {
    this.#hasComplained = true;
    publish('setTextOsd', this.#config.index, text, 'middle-center');
  }

  async #load(): Promise<void> {
    // Only the latest load counts; an earlier one may be for an outdated plan.
    this.#loading?.abort();
    const loading = endingWith(this.#leaving.signal);
    this.#loading = loading;
    const picture = await fetchPicture({
      // Asked for again with each attempt, so a listing that arrives between two attempts is taken
      // into account.
      getAddress: () => this.#map.getImageUrl(),
      onFailure: () => this.#complain(_('The map could not be loaded.')),
      signal: loading.signal,
    });
    // The load may have been aborted when its picture was already there. Nobody else knows of that
    // bitmap, so it is closed here.
    if (!picture || loading.signal.aborted) {
      picture?.close();
      return;
    }
    this.#loading = undefined;
    if (this.#hasComplained) publish('setTextOsd', this.#config.index, '');
    this.#hasComplained = false;
    this.#take(picture);
  }

  #take(picture: ImageBitmap): void {
    const { node } = this.#config;
    // Read before the old picture is closed, since a closed bitmap has a size of 0 x 0. A first
    // picture is compared with itself and so doesn't count as reshaped.
    const { width, height } = this.#picture ?? picture;
    this.#picture?.close();
    this.#picture = picture;
    this.#plan = this.#map;
    node.classList.add('hasVideo');
    this.#markers.start(picture);
    const isReshaped = width !== picture.width || height !== picture.height;
    if (this.#part && isReshaped)
      this.#startPtz(this.#map); // whoever steers learns how large the whole is now
    else this.#draw();
    const wish = this.#wish;
    this.#wish = undefined;
    if (!wish) return;
    this.#startPtz(this.#map);
    // A part of 300 x 100 doesn't lie in a picture of 200 x 100; the whole then stays on show.
    if (wish.part && liesIn(picture, wish.part)) this.#showPart(this.#map, wish.part);
  }

  item(): RecorderMap {
    return this.#map;
  }

  itemAt(element: Element): PanelItem | 'trigger' | undefined {
    const item = markedBy(element);
    return item instanceof Trigger ? 'trigger' : item;
  }

  setPosition(height: number, width: number): void {
    this.#room = { height, width };
    this.#draw();
  }

  #draw(): void {
    const picture = this.#picture;
    if (!picture) return;
    // A picture of 400 x 100 in a room of 800 x 600 gets 800 x 200 pixels, 200 from the top. A
    // chosen part is spread over that same box.
    const box = fitInto(picture, this.#room);
    const part = this.#part ?? { x: 0, y: 0, width: picture.width, height: picture.height };
    this.#drawPicture(picture, part, box);
    this.#markers.place(box, part);
  }

  #drawPicture(picture: ImageBitmap, part: Rectangle, box: Rectangle): void {
    const { canvas } = this.#config;
    const scale = devicePixelRatio;
    const width = Math.round(this.#room.width * scale);
    const height = Math.round(this.#room.height * scale);
    // Setting the size empties a canvas even if the size is the same, so it is set only when it
    // differs.
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
    const context = canvas.getContext('2d', { alpha: false });
    if (!context || box.width === 0 || box.height === 0) return;
    // The better ways cost half of a zoom step, and show only where many pixels become one.
    context.imageSmoothingQuality = (box.width * scale) / part.width < 0.5 ? 'high' : 'low';
    // On a canvas without alpha, this leaves black beside the picture.
    context.clearRect(0, 0, width, height);
    context.drawImage(
      picture,
      part.x,
      part.y,
      part.width,
      part.height,
      box.x * scale,
      box.y * scale,
      box.width * scale,
      box.height * scale,
    );
  }

  #startPtz(map: RecorderMap): void {
    const picture = this.#picture;
    if (!picture) {
      // Replaces an earlier wish by one for the whole picture; a part may still be added to it.
      this.#wish = {};
      return;
    }
    this.#part = new DigitalPtzRectangle(0, 0, picture.width, picture.height);
    this.#draw();
    publish('mapDigitalPtzCreated', this.#config.index, map, this.#part);
  }

  #showPart(map: RecorderMap, { x, y, width, height }: DigitalPtzRectangle): void {
    // Put this way round, the check also turns down NaN.
    if (!(width > 0 && height > 0)) return;
    const part = new DigitalPtzRectangle(x, y, width, height);
    // A part counts only after a start, be it granted or still a wish. Otherwise it is dropped.
    if (this.#part) {
      this.#part = part;
      this.#draw();
      publish('mapDigitalPtzUpdated', this.#config.index, map, part);
    } else if (this.#wish) this.#wish = { part };
  }

  #endPtz(): void {
    // A wish ends without a message, since its start wasn't announced either.
    this.#wish = undefined;
    if (!this.#part) return;
    this.#part = undefined;
    this.#draw();
    publish('mapDigitalPtzDestroyed', this.#config.index, this.#map);
  }

  uninitialize(): void {
    this.#clear();
    this.#leaving.abort();
  }

  #clear(): void {
    const { canvas, node } = this.#config;
    // Has to come while the picture is still open, because ending digital PTZ draws the whole of
    // it once more.
    this.#endPtz();
    this.#loading?.abort();
    this.#picture?.close();
    this.#picture = undefined;
    node.classList.remove('hasVideo');
    canvas.getContext('2d', { alpha: false })?.clearRect(0, 0, canvas.width, canvas.height);
  }
}
