import type { Search } from '../../api-v2/video/Search';
import type { PanelIndex } from '../core/messages';
import type { PanelItem } from '../core/records';
import type { Rectangle } from './letterbox';

/** What a panel hands to whatever draws its item. */
export type ShownItemConfig<Item extends PanelItem = PanelItem> = {
  /** The element of the panel. */
  readonly node: HTMLElement;
  readonly index: PanelIndex;
  readonly item: Item;
  /** Names the panel in requests for frames. */
  readonly streamId: string;
  /** Belongs to the panel, and so to each item only until `uninitialize`. */
  readonly canvas: HTMLCanvasElement;
  /** The search from which it was attached. */
  readonly search?: Search;
  /** For frames of a thumbnail search: whether that is there, and the seconds between two of its frames. */
  readonly thumbnailArgs?: { readonly searchCreated: boolean; readonly interval: number };
};

/**
 * Draws one item into one panel, from its construction until `uninitialize`. Adding a kind: a class of this shape, and a
 * line in `chooseItem.ts`.
 */
export interface ShownItem {
  /** Comes right after the construction and whenever the panel changes its size. In pixels. */
  setPosition(height: number, width: number, top: number, left: number): void;
  item(): PanelItem;
  /** Lets go of everything. Nothing is drawn or asked for any more. */
  uninitialize(): void;
  /** Video only: ends all requests, and clears a live picture, until `resume`. */
  stop?(): void;
  resume?(): void;
  /** Video only: whether the panel lies behind a zoomed one, where nobody sees a frame. */
  rest?(isHidden: boolean): void;
  /** Video only: there is no picture of this time, and the panel says so until the next one. */
  showNothing?(): void;
  /** Whether the panel should choose anew, since the mode or the settings have changed. */
  isOutdated?(): boolean;
  /** Video only: where the panel shows the picture, in pixels; nothing while there is none. */
  picture?(): Rectangle | undefined;
  /** Maps only: what the element belongs to. A soft trigger opens nothing in the panel, and has clicks of its own. */
  itemAt?(element: Element): PanelItem | 'trigger' | undefined;
}
