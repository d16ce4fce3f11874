import { generateStreamId } from '../../api-v2/util/streamId';
import type { Layout } from '../../api-v2/video/Layout';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import type { View } from '../../api-v2/video/View';
import { publish, subscribe } from '../core/bus';
import { type ContainerConfig, elementOf } from '../core/elements';
import { layouts } from '../core/layouts';
import { panelCount } from '../core/limits';
import type { MessageArguments, PanelIndex } from '../core/messages';
import { tellOutside } from '../core/outside';
import type { PanelItem } from '../core/records';
import { type Mode, mode, playState, searchMode } from '../core/types';
import { findReloaded } from '../items/findReloaded';
import { state } from '../state/state';
import { belongsTo } from './belongsTo';
import { LayoutFiller } from './fill/LayoutFiller';
import { followDensity } from './followDensity';
import { KeptPlaces } from './KeptPlaces';
import { PanelMenu } from './menu/PanelMenu';
import { Panel } from './Panel';
import { PanelStatuses } from './PanelStatuses';
import { PanelTexts } from './PanelTexts';
import { placePanels } from './placePanels';
import { ViewKeeper } from './ViewKeeper';
import { createWall, type Wall } from './Wall';

const singlePanel = layouts[0] as Layout;
const thumbnailPanels = layouts[5] as Layout;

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
  #mode: Mode = state.modes.main;
  readonly #visible = new Set(Array(panelCount).keys());
  readonly #filler = new LayoutFiller();

  constructor({ container }: ContainerConfig) {
    this.#container = elementOf(container);
    this.#container.classList.toggle('hide', this.#mode === mode.configuration);
    // Whoever hears of an item from a panel finds it in the shared state.
    subscribe('panelAttachedItem', (panel, item) => this.#record(panel, item));
    subscribe('panelDetachedItem', (panel) => this.#record(panel, -1));
    for (const index of this.#visible) {
      const node = document.createElement('div');
      this.#container.append(node);
      new Panel({ node, index, streamId: generateStreamId() });
    }
    new PanelMenu({ selector: '.VideoPanel' });
    new ViewKeeper(() => Object.values(this.#walls).flatMap(({ items }) => items));
    new PanelStatuses();
    new PanelTexts();
    this.#followWalls();
    this.#followSystems();
    // The room changes with the window, the left column and the search bar.
    const observer = new ResizeObserver(() => this.#place());
    for (const element of [this.#container, this.#container.parentElement])
      if (element) observer.observe(element);
    followDensity(() => this.#place());
    this.#show(this.#wall);
    publish('ptzPanelSelected', 0);
  }

  /** The stored view on the wall that is shown. */
  get #view(): View | undefined {
    return this.#wall === this.#walls.live ? state.shownView : undefined;
  }

  #followWalls(): void {
    subscribe('modeChange', (changed) => this.#changeMode(changed));
    subscribe('searchModeChange', (changed) => {
      if (this.#mode === mode.search) this.#show(this.#walls[changed]);
    });
    subscribe('changePanelLayout', (layout) => this.#changeLayout(layout));
    subscribe('zoomPanel', (panel) => this.#zoom(panel));
    // An empty panel must not cover all others.
    subscribe('detachItemPanel', (panel) => panel === this.#wall.zoomed && this.#zoom(panel));
    subscribe('selectedPanel', (panel) => this.#choose(panel));
    subscribe('swapPanelItems', (...swapped) => this.#swap(...swapped));
    subscribe('changePlayState', (changed) => {
      const isPausedLive = this.#mode === mode.live && changed === playState.pause;
      if (changed !== state.playState && !isPausedLive) publish('playStateChange', changed);
    });
  }

  #followSystems(): void {
    const places = new KeptPlaces();
    subscribe('serverLoggedOut', ({ server }) => {
      const left = new Map<number, PanelItem>();
      const waiting = new Map(state.awaited.items);
      for (const wall of Object.values(this.#walls)) {
        for (const [panel, item] of wall.items.entries()) {
          if (item === -1 || !belongsTo(item, server)) continue;
          if (wall === this.#walls.live) left.set(panel, item);
          wall.items[panel] = -1;
          if (wall === this.#wall) publish('detachItemPanel', panel);
        }
      }
      if (left.size > 0) places.keep(server, left, waiting);
    });
    // Each log-in gives the maps other ids. The panels go on with the new ones by themselves.
    subscribe('serverMapsLoaded', (_loaded, maps) => {
      for (const { items } of Object.values(this.#walls)) {
        for (const [panel, item] of items.entries()) {
          if (item instanceof RecorderMap) items[panel] = findReloaded(item, maps) ?? item;
        }
      }
    });
  }

  #changeMode(changed: Mode): void {
    if (changed === this.#mode) return;
    this.#mode = changed;
    this.#container.classList.toggle('hide', changed === mode.configuration);
    if (changed !== mode.configuration) {
      this.#show(changed === mode.live ? this.#walls.live : this.#walls[state.modes.search]);
    }
  }

  /** The layout that is there already, chosen once more, ends the zoom, and without one fills its panels anew. */
  #changeLayout(layout: Layout): void {
    const wall = this.#wall;
    const { zoomed } = wall;
    if (zoomed !== undefined) this.#zoom(zoomed);
    if (layout === wall.layout && zoomed !== undefined) return;
    if (this.#view) publish('viewRemoved');
    const before = [...wall.items];
    const { length } = wall.layout;
    // Also the empty ones: somebody may still wait for what belongs there.
    for (let panel = layout.length; panel < length; panel++) publish('detachItemPanel', panel);
    wall.layout = layout;
    this.#show(wall, length);
    this.#filler.fill(before);
  }

  /**
   * Shows a wall with all its panels: whoever comes back to one, or changes it, wants to see the whole.
   * @param known how many of the panels show this wall already: those that are empty stay so, with what they say
   */
  #show(wall: Wall, known = 0): void {
    const { layout, zoomed, chosen } = wall;
    const wanted = Array.from({ length: layout.length }, (_, panel) => wall.items[panel] ?? -1);
    const { length } = this.#wall.layout;
    // Also a camera that stays where it is: its frame and its texts are those of live video, or of a recording.
    const isAnother = wall !== this.#wall;
    this.#wall = wall;
    Object.assign(wall, { items: [...wanted], zoomed: undefined });
    Object.assign(state.currentPanelItems, { items: wall.items, layout, zoomedPanel: undefined, chosen });
    for (let panel = layout.length; panel < length; panel++) publish('detachItemPanel', panel);
    for (const [panel, item] of wanted.entries()) {
      if (item !== -1 || panel >= known) publish('attachItemPanel', panel, item, isAnother);
    }
    this.#place();
    publish('panelLayoutChanged', layout);
    tellOutside(({ Actions }) => Actions.PanelActions.layoutChanged(layout));
    if (zoomed !== undefined) this.#tellOfZoom(zoomed);
  }

  #record(panel: PanelIndex, item: PanelItem | -1): void {
    // The panels of administration pages have names, and belong to no layout.
    if (typeof panel === 'number' && panel < this.#wall.layout.length) this.#wall.items[panel] = item;
  }

  /** Gives one panel the whole room, or all of them theirs again. */
  #zoom(panel: PanelIndex): void {
    const wall = this.#wall;
    const before = wall.zoomed;
    if (typeof panel !== 'number' || (before === undefined && panel >= wall.layout.length)) return;
    // Also at the end: among all the others, the user still means what they have just seen alone.
    this.#choose(before ?? panel);
    wall.zoomed = before === undefined ? panel : undefined;
    state.currentPanelItems.zoomedPanel = wall.zoomed;
    this.#place();
    this.#tellOfZoom(panel);
  }

  #choose(panel: PanelIndex): void {
    const wall = this.#wall;
    const item = wall.items[Number(panel)];
    if (typeof panel !== 'number' || !item || item === -1) return;
    const before = wall.chosen.filter((chosen) => chosen.item !== item && wall.items.includes(chosen.item));
    wall.chosen = [{ panel, item }, ...before];
    state.currentPanelItems.chosen = wall.chosen;
    publish('ptzPanelSelected', panel);
  }

  #tellOfZoom(panel: number): void {
    const { layout, items, zoomed } = this.#wall;
    const zoom = { zoomedPanelId: panel, zoomed: zoomed !== undefined };
    publish('panelZoomed', panel, zoom.zoomed, items[panel] ?? -1);
    tellOutside(({ Actions }) =>
      Actions.PanelActions.panelZoomed({ ...zoom, layout: { ...zoom, layout, items, view: this.#view } }),
    );
  }

  #swap(...[panel, item, other, otherItem]: MessageArguments<'swapPanelItems'>): void {
    // The frames of a thumbnail search stand in the order of their times.
    if (this.#wall === this.#walls.thumbnail) return;
    publish('detachItemPanel', panel);
    publish('detachItemPanel', other);
    if (item) publish('attachItemPanel', other, item);
    if (otherItem) publish('attachItemPanel', panel, otherItem);
    publish('panelItemsSwapped');
  }

  #place(): void {
    const { layout, zoomed } = this.#wall;
    const room = {
      width: this.#container.parentElement?.clientWidth ?? 0,
      height: this.#container.clientHeight,
    };
    if (room.height === 0) return; // nobody can see it, as in the configuration
    const { offsetWidth = 0, offsetHeight = 0 } = document.getElementById('notify') ?? {};
    const frameRate = { width: offsetWidth, height: offsetHeight };
    const { width, panels } = placePanels(zoomed === undefined ? layout : singlePanel, room, frameRate);
    const places = zoomed === undefined ? panels : Object.assign([], { [zoomed]: panels[0] });
    this.#container.style.width = `${width}px`;
    state.currentPanelItems.dimensions = places;
    for (let panel = 0; panel < panelCount; panel++) {
      const place = places[panel];
      if (place) publish('showPanel', panel, place.height, place.width, place.top, place.left);
      else if (this.#visible.delete(panel)) publish('hidePanel', panel);
      if (place) this.#visible.add(panel);
    }
  }
}
