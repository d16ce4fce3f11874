import { generateStreamId } from '../../api-v2/util/streamId';
import type { Layout } from '../../api-v2/video/Layout';
import { publish, subscribe } from '../core/bus';
import { type ContainerConfig, elementOf } from '../core/elements';
import { layouts } from '../core/layouts';
import { panelCount } from '../core/limits';
import type { PanelIndex } from '../core/messages';
import { tellOutside } from '../core/outside';
import type { PanelItem } from '../core/records';
import { type Mode, mode, type PlayState, playState, type SearchMode, searchMode } from '../core/types';
import { state } from '../state/state';
import { belongsTo } from './belongsTo';
import { PanelMenu } from './menu/PanelMenu';
import { Panel } from './Panel';
import { placePanels } from './placePanels';
import type { Wall } from './Wall';

const singlePanel = layouts[0] as Layout;
const thumbnailPanels = layouts[5] as Layout;
const createWall = (layout: Layout): Wall => ({ layout, items: [], zoomed: undefined });

/** Lays out the panels, and remembers for live video and for each kind of search what they show. */
export class PanelManager {
  readonly #container: HTMLElement;
  readonly #walls = {
    live: createWall(singlePanel),
    [searchMode.timeline]: createWall(singlePanel),
    [searchMode.thumbnail]: createWall(thumbnailPanels),
  };
  /** The one that is shown, or was before the configuration. */
  #wall: Wall = this.#walls.live;
  #mode: Mode = mode.configuration;
  #searchMode: SearchMode = searchMode.timeline;
  #playState: PlayState = playState.play;

  constructor({ container }: ContainerConfig) {
    this.#container = elementOf(container);
    this.#container.classList.add('hide');
    for (let index = 0; index < panelCount; index++) {
      const node = document.createElement('div');
      this.#container.append(node);
      new Panel({ node, index, streamId: generateStreamId() });
    }
    new PanelMenu({ selector: '.VideoPanel' });
    this.#handleMessages();
    // The room changes with the window, the left column and the search bar.
    const room = this.#container.parentElement;
    if (room) new ResizeObserver(() => this.#place()).observe(room);
    this.#show(this.#wall);
  }

  #handleMessages(): void {
    subscribe('modeChange', (changed) => this.#changeMode(changed));
    subscribe('searchModeChange', (changed) => {
      this.#searchMode = changed;
      if (this.#mode === mode.search) this.#show(this.#walls[changed]);
    });
    subscribe('changePanelLayout', (layout) => this.#changeLayout(layout));
    subscribe('zoomPanel', (panel) => this.#zoom(Number(panel)));
    subscribe('swapPanelItems', (panel, item, other, otherItem) => {
      publish('detachItemPanel', panel);
      publish('detachItemPanel', other);
      if (item) publish('attachItemPanel', other, item);
      if (otherItem) publish('attachItemPanel', panel, otherItem);
      publish('panelItemsSwapped');
    });
    subscribe('changePlayState', (changed) => {
      const isPausedLive = this.#mode === mode.live && changed === playState.pause;
      if (changed === this.#playState || isPausedLive) return;
      this.#playState = changed;
      publish('playStateChange', changed);
    });
    subscribe('panelAttachedItem', (panel, item) => this.#record(panel, item));
    subscribe('panelDetachedItem', (panel) => this.#record(panel, -1));
    subscribe('serverLoggedOut', ({ server }) => {
      for (const wall of Object.values(this.#walls)) {
        wall.items = wall.items.map((item) => (item !== -1 && belongsTo(item, server) ? -1 : item));
      }
      this.#fill();
    });
  }

  #changeMode(changed: Mode): void {
    if (changed === this.#mode) return;
    this.#mode = changed;
    this.#container.classList.toggle('hide', changed === mode.configuration);
    if (changed !== mode.configuration) {
      this.#show(changed === mode.live ? this.#walls.live : this.#walls[this.#searchMode]);
    }
  }

  #changeLayout(layout: Layout): void {
    // Also the empty ones: somebody may still wait for what belongs there.
    for (let panel = layout.length; panel < this.#wall.layout.length; panel++) {
      publish('detachItemPanel', panel);
    }
    this.#wall.layout = layout;
    this.#show(this.#wall);
  }

  /** Shows a wall with all its panels: whoever comes back to one, or changes it, wants to see the whole. */
  #show(wall: Wall): void {
    // What a panel has said belongs to the wall before: perhaps that it waits for a system.
    if (wall !== this.#wall)
      for (let panel = 0; panel < panelCount; panel++) publish('setTextOsd', panel, '');
    this.#wall = wall;
    if (wall.zoomed !== undefined) this.#zoom(wall.zoomed);
    this.#fill();
    this.#place();
    publish('panelLayoutChanged', wall.layout);
    tellOutside(({ Actions }) => Actions.PanelActions.layoutChanged(wall.layout));
  }

  /** Gives every panel its item of the wall, and takes it away from those that have none there. */
  #fill(): void {
    const { layout, items } = this.#wall;
    const wanted = Array.from({ length: layout.length }, (_, index) => items[index] ?? -1);
    this.#wall.items = [...wanted];
    state.currentPanelItems.items = this.#wall.items;
    state.currentPanelItems.layout = layout;
    for (let panel = 0; panel < panelCount; panel++) publish('attachItemPanel', panel, wanted[panel] ?? -1);
  }

  #record(panel: PanelIndex, item: PanelItem | -1): void {
    // The panels of administration pages have names, and belong to no layout.
    if (typeof panel === 'number' && panel < this.#wall.layout.length) this.#wall.items[panel] = item;
  }

  /** Gives one panel the whole room, or all of them theirs again. */
  #zoom(panel: number): void {
    const wall = this.#wall;
    const isZoomed = wall.zoomed === undefined;
    if (isZoomed && !(panel in wall.layout.slots)) return;
    wall.zoomed = isZoomed ? panel : undefined;
    state.currentPanelItems.zoomedPanel = wall.zoomed;
    this.#place();
    const item = wall.items[panel];
    publish('panelZoomed', panel, isZoomed, item ?? -1);
    tellOutside(({ Actions }) =>
      Actions.PanelActions.panelZoomed({ zoomedPanelId: panel, layout: wall, zoomed: isZoomed }),
    );
  }

  #place(): void {
    const { layout, zoomed } = this.#wall;
    const room = this.#container.parentElement;
    if (!room) return;
    const { offsetWidth = 0, offsetHeight = 0 } = document.getElementById('notify') ?? {};
    const { width, panels } = placePanels(
      zoomed === undefined ? layout : singlePanel,
      { width: room.clientWidth, height: room.clientHeight },
      { width: offsetWidth, height: offsetHeight },
    );
    const places = zoomed === undefined ? panels : Object.assign([], { [zoomed]: panels[0] });
    this.#container.style.width = `${width}px`;
    state.currentPanelItems.dimensions = places;
    for (let panel = 0; panel < panelCount; panel++) {
      const place = places[panel];
      if (place) publish('showPanel', panel, place.height, place.width, place.top, place.left);
      else publish('hidePanel', panel);
    }
  }
}
