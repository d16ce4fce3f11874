import { digitalPtzTypes, ptzDirections } from '../../api-v2/head/mediaTypes';
import type { Server } from '../../api-v2/Server';
import { Camera } from '../../api-v2/video/Camera';
import { subscribe } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import { oncePerTask } from '../core/oncePerTask';
import type { PanelItem } from '../core/records';
import { isLost, keepView, readRectangle, releaseViews, renameViews, renewView } from '../items/digitalViews';
import { isView } from '../items/isView';
import { getSystem } from '../state/queries';
import { state } from '../state/state';

const holdsView = (item: unknown): item is Camera => item instanceof Camera && isView(item);

/** Milliseconds without a move after which a view counts as being where the user wants it. */
const STILLNESS = 1000;

/** Has the digital-PTZ views deleted that nobody shows any more. They stay while any mode remembers them. */
export class ViewKeeper {
  /** The panels of administration pages, which belong to no mode. */
  readonly #previews = new Map<PanelIndex, PanelItem>();
  #timer: ReturnType<typeof setTimeout> | undefined;

  /** @param listRemembered gives what the panels hold in all modes */
  constructor(readonly listRemembered: () => readonly unknown[]) {
    subscribe('panelAttachedItem', (panel, item) => {
      if (holdsView(item)) keepView(item);
      if (typeof panel === 'string') this.#previews.set(panel, item);
    });
    subscribe('panelDetachedItem', (panel) => {
      this.#previews.delete(panel);
      this.#releaseSoon();
    });
    subscribe('panelPtzActionPerformed', () => this.#learnRectangles());
    subscribe('serverLoaded', () => this.#renewLost());
    subscribe('serverCamerasLoaded', renameViews);
    subscribe('serverCamerasUpdated', renameViews);
    subscribe('panelLayoutChanged', () => this.#renewLost());
    // Where nobody has logged in, no session ends with the page.
    addEventListener('pagehide', () => releaseViews(() => false));
  }

  /** A view that leaves its panel may be on its way into another, or back: so whatever is going on ends first. */
  readonly #releaseSoon = oncePerTask(() => {
    const held = new Set([...this.listRemembered(), ...this.#previews.values()]);
    releaseViews((view) => held.has(view));
  });

  /** Each step of a view changes what it shows. */
  #learnRectangles(): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      for (const view of new Set(state.currentPanelItems.items.filter(holdsView))) {
        if (view.digitalPtzType !== digitalPtzTypes.dewarp) void readRectangle(view);
      }
    }, STILLNESS);
  }

  #renewLost(): void {
    for (const [panel, item] of state.currentPanelItems.items.entries()) {
      const isRenewable = holdsView(item) && isLost(item) && getSystem(item.server.id)?.loaded;
      if (isRenewable) void renewView(panel, item);
    }
  }

  /** A web service that was out of reach may have started anew, and then it knows no views, though their sessions go on. */
  check({ id }: Server): void {
    for (const [panel, view] of state.currentPanelItems.items.entries()) {
      if (!holdsView(view) || view.server.id !== id) continue;
      view.ptzCanMove(({ success }) => {
        if (!success && state.currentPanelItems.items[panel] === view) void renewView(panel, view);
      }, ptzDirections.zoomIn);
    }
  }
}
