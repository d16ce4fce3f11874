import { html, nothing, render } from 'lit-html';
import { Trigger } from '../../../api-v2/events/Trigger';
import { mapItemCaptionPositionTypes, mapItemShapeTypes } from '../../../api-v2/head/itemTypes';
import { Camera } from '../../../api-v2/video/Camera';
import type { MapItemCaptionInfo } from '../../../api-v2/video/mapItems';
import { _ } from '../../core/texts';
import { boxIdOf } from '../../items/boxIdOf';
import { keyOf } from '../../items/keyOf';
import { noteMarked } from '../../items/markers';
import { nameOfTrigger } from '../../items/nameOfTrigger';
import { readStatus } from '../../items/readStatus';
import type { ItemStatus, WatchedItem } from '../../items/StatusWatch';
import { type GlyphName, glyph } from '../../kit/glyph';
import { state } from '../../state/state';
import type { Rectangle, Size } from '../letterbox';
import type { Marked } from './listMarked';

/** One camera, soft trigger or link on a map: a button with its pin, its pictogram and its caption. */
export class Marker {
  readonly element = document.createElement('button');
  #marked: Marked;
  #status: ItemStatus | undefined;

  /** @param status nothing when nobody knows how the item is */
  constructor(marked: Marked, picture: Size, status?: ItemStatus) {
    this.#marked = marked;
    this.#status = status;
    this.element.type = 'button';
    this.update(marked, picture);
  }

  get item(): WatchedItem {
    return this.#marked.item;
  }

  /** Takes what the latest lists say of it. */
  update(marked: Marked, picture: Size): void {
    this.#marked = marked;
    const { info, item } = marked;
    const { element } = this;
    element.id = `${info.id}`;
    noteMarked(element, item);
    // A link on the edge leads off the map, and stands inside of it.
    const isLink = kindOf(item) === 'map';
    const left =
      isLink && info.x === picture.width ? '100% - var(--width) / 2' : `${(100 * info.x) / picture.width}%`;
    const top = isLink && info.y === 0 ? 'var(--height) / 2' : `${(100 * info.y) / picture.height}%`;
    element.style.setProperty('--x', `calc(${left})`);
    element.style.setProperty('--y', `calc(${top})`);
    this.draw();
  }

  /** @returns whether its place lies in this part of the picture */
  isIn({ x, y, width, height }: Rectangle): boolean {
    const { info } = this.#marked;
    return info.x >= x && info.x <= x + width && info.y >= y && info.y <= y + height;
  }

  setStatus(status: ItemStatus | undefined): void {
    this.#status = status;
    this.draw();
  }

  draw(): void {
    const { element } = this;
    const { info, item } = this.#marked;
    const kind = kindOf(item);
    const name = item instanceof Trigger ? nameOfTrigger(item) : item.name;
    const { isActive, isLost, isKnown, text } = readStatus(this.#status);
    const isHeld = item instanceof Trigger && isHeldOn(item);
    const flags = { active: isActive, loss: isLost, unknown: !isKnown, childMap: isLeaf(item) };
    const words = Object.entries(flags).flatMap(([word, isSet]) => (isSet ? word : []));
    element.className = ['mapItem', shapes[info.shape] ?? '', kind, ...words].filter(Boolean).join(' ');
    element.title = element.ariaLabel = [name, kindNames[kind](), text].filter(Boolean).join(', ');
    if (item instanceof Trigger) element.ariaPressed = `${isHeld}`;
    const box = item instanceof Trigger && boxOf(item, isHeld);
    render(
      html`<span class=${iconClassOf(info.rotation, item)}>${glyph(pictureOf(item, isLost, isHeld))}${box || nothing}</span>
        ${captionOf(info.caption, name)}`,
      element,
    );
  }
}

type Kind = 'camera' | 'trigger' | 'map';

const kindOf = (item: WatchedItem): Kind =>
  item instanceof Camera ? 'camera' : item instanceof Trigger ? 'trigger' : 'map';

const kindNames: Record<Kind, () => string> = {
  camera: () => _('Camera'),
  trigger: () => _('Soft Trigger'),
  map: () => _('Map'),
};

const shapes: Record<number, string> = {
  [mapItemShapeTypes.balloon]: 'balloon',
  [mapItemShapeTypes.square]: 'square',
  [mapItemShapeTypes.pin]: 'pin',
};

const isHeldOn = (trigger: Trigger): boolean =>
  state.userActivatedTriggers.some((held) => keyOf(held) === keyOf(trigger));

/** Whether it is a map to which no others belong. */
const isLeaf = (item: WatchedItem): boolean =>
  kindOf(item) === 'map' && !state.maps.some(({ parentId }) => `${parentId}` === `${item.id}`);

function pictureOf(item: WatchedItem, isLost: boolean, isHeld: boolean): GlyphName {
  if (item instanceof Trigger) return isHeld ? 'toggle_on' : 'toggle_off';
  if (!(item instanceof Camera)) return 'map';
  if (isLost) return 'videocam_off';
  return item.ptz ? 'pan_tilt_zoom' : 'videocam';
}

function iconClassOf(rotation: number, item: WatchedItem): string {
  const turn = rotation === 0 ? '' : ` rotate rotate${rotation}`;
  return `icon ${kindOf(item)}${item instanceof Camera && item.ptz ? ' ptz' : ''}${turn}`;
}

/** Tells scripts of host pages whether the trigger is held on from this page. The button around it tells the user. */
const boxOf = (trigger: Trigger, isHeld: boolean) =>
  html`<input id=${boxIdOf(trigger)} type="checkbox" .checked=${isHeld} hidden disabled />`;

const sides: Record<number, string> = {
  [mapItemCaptionPositionTypes.top]: 'top',
  [mapItemCaptionPositionTypes.left]: 'left',
  [mapItemCaptionPositionTypes.bottom]: 'bottom',
  [mapItemCaptionPositionTypes.right]: 'right',
};

function captionOf(caption: MapItemCaptionInfo | null, name: string) {
  const side = caption && sides[caption.position];
  if (!side) return html`<span class="caption"></span>`;
  return html`<span class=${`caption ${side}`} style=${`color: ${colorOf(caption)}`}>${name}</span>`;
}

/** Web services leave out the "#", and what they send may be no colour at all. */
const colorOf = ({ color }: MapItemCaptionInfo): string =>
  `#${/^#?([\da-f]{6})$/i.exec(color)?.[1] ?? 'ffffff'}`;
