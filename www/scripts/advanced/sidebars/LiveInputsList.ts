import { html, nothing, render } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { Camera } from '../../api-v2/video/Camera';
import { publish, subscribe } from '../core/bus';
import { elementOf, type NodeConfig } from '../core/elements';
import type { SystemRecord } from '../core/records';
import { _ } from '../core/texts';
import { mode, type Sidebar, type Sort, sidebar, sort } from '../core/types';
import { makeDragSource } from '../kit/drag/makeDragSource';
import { glyph } from '../kit/glyph';
import { recognizeGestures } from '../kit/pointer/recognizeGestures';
import { state } from '../state/state';
import { byName } from '../systems/order';

/** The element of a camera carries it. */
type CameraRow = HTMLElement & { camera: Camera };

/** The cameras of the loaded systems, in the left column. They go into panels by dragging, a double tap or Enter. */
export class LiveInputsList {
  readonly #node: HTMLElement;
  #section: Sidebar = sidebar.cameras;
  #order: Sort = sort.None;
  #zoomedPanel: number | undefined;
  #isDrawing = false;

  constructor({ node }: NodeConfig) {
    this.#node = elementOf(node);
    recognizeGestures(this.#node);
    makeDragSource(
      this.#node,
      (pressed) => {
        const element = pressed.closest<CameraRow>('.Camera');
        return element ? { element, cargo: { kind: 'camera', camera: element.camera } } : undefined;
      },
      { isInList: true },
    );
    this.#handleMessages();
    this.#draw();
  }

  #handleMessages(): void {
    const names = ['modeChange', 'serverLoaded', 'serverLoggedOut', 'serverCamerasUpdated'] as const;
    for (const name of names) subscribe(name, () => this.#draw());
    for (const name of ['panelAttachedItem', 'panelDetachedItem', 'panelLayoutChanged'] as const) {
      subscribe(name, () => this.#draw());
    }
    subscribe('sideBarChange', (section) => {
      this.#section = section;
      this.#draw();
    });
    subscribe('sortSidebarSection', (of, section, order) => {
      if (of !== mode.live || section !== sidebar.cameras || order === undefined) return;
      this.#order = order;
      this.#draw();
      publish('sidebarSectionSorted', of, section, order);
    });
    subscribe('panelZoomed', (panel, isZoomed) => {
      this.#zoomedPanel = isZoomed ? Number(panel) : undefined;
    });
  }

  /** Draws the list once for all that changes in one task, as when a whole layout is filled. */
  #draw(): void {
    if (this.#isDrawing) return;
    this.#isDrawing = true;
    queueMicrotask(() => {
      this.#isDrawing = false;
      this.#node.hidden = state.modes.main !== mode.live || this.#section !== sidebar.cameras;
      if (this.#node.hidden) return;
      const systems = state.serversInfo.map(({ instance }) => instance);
      render(
        repeat(
          systems.toSorted((one, other) => this.#compare(one.server, other.server)),
          ({ server }) => server.id,
          // One that isn't there keeps its empty place: `repeat` leaves a comment behind for all that it removes.
          (system) => (hasCameras(system) ? this.#drawSystem(system) : nothing),
        ),
        this.#node,
      );
    });
  }

  #drawSystem({ server, cameras }: SystemRecord) {
    const shown = new Set(
      state.currentPanelItems.items.map((item) => (item instanceof Camera ? item.sourceCamera : undefined)),
    );
    const listed = cameras
      .filter(({ disabled }) => !disabled)
      .toSorted((one, other) => this.#compare(one, other));
    return html`
      <details id=${`live-${server.id}`} class="LiveList" open>
        <summary data-dynamic-tooltips="true">${server.name}</summary>
        <ul class="liveCameras">
          ${repeat(
            listed,
            ({ id }) => id,
            (camera) => html`<li>${this.#drawCamera(camera, shown.has(camera))}</li>`,
          )}
        </ul>
      </details>
    `;
  }

  #drawCamera(camera: Camera, isShown: boolean) {
    const show = () => publish('attachItemPanel', this.#findPanel(), camera);
    // A button makes a click of Enter, which counts none of the mouse.
    const onClick = ({ detail }: MouseEvent) => detail === 0 && show();
    const picture = camera.video ? (camera.ptz ? 'pan_tilt_zoom' : 'videocam') : 'videocam_off';
    return html`
      <button
        type="button"
        class=${`Camera ${isShown ? 'selected' : ''} ${camera.video ? '' : 'bad'}`}
        .camera=${camera}
        @click=${onClick}
        @doubletap=${show}
      >
        ${glyph(picture)}<span data-dynamic-tooltips="true">${camera.name}</span>
        ${camera.video ? nothing : html`<small>- (${_('Video Loss')})</small>`}
      </button>
    `;
  }

  /** The panel that fills the room, else the first empty one, else the first. */
  #findPanel(): number {
    return this.#zoomedPanel ?? Math.max(0, state.currentPanelItems.items.indexOf(-1));
  }

  /** Compares in the order that the user has chosen. */
  #compare(one: { name: string }, other: { name: string }): number {
    if (this.#order === sort.None) return 0;
    return this.#order === sort.AtoZ ? byName(one, other) : byName(other, one);
  }
}

const hasCameras = ({ loaded, server }: SystemRecord): boolean =>
  loaded && server.getCurrentPermissions()?.livePermissions?.cameras === true;
