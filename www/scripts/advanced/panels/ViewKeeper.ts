import { Camera } from '../../api-v2/video/Camera';
import { subscribe } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import { oncePerTask } from '../core/oncePerTask';
import type { PanelItem } from '../core/records';
import { checkViews, followViews, keepView, releaseViews } from '../items/digitalViews';
import { isView } from '../items/isView';
import { state } from '../state/state';

const holdsView = (item: unknown): item is Camera => item instanceof Camera && isView(item);

/** Milliseconds after which the views on the panels are looked for: a web service that starts anew doesn't tell that it has lost them. */
const CHECK_PERIOD = 5000;

/** Knows which digital-PTZ views the panels hold, in any mode, and what may change for them. */
export class ViewKeeper {
  /** The panels of administration pages, which belong to no mode. */
  readonly #previews = new Map<PanelIndex, PanelItem>();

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
    for (const name of [
      'serverLoaded',
      'serverCamerasLoaded',
      'serverCamerasUpdated',
      'searchCreated',
      'searchDestroyed',
    ] as const) {
      subscribe(name, followViews);
    }
    setInterval(() => document.hidden || checkViews(state.currentPanelItems.items), CHECK_PERIOD);
    // Where nobody has logged in, no session ends with the page.
    addEventListener('pagehide', () => releaseViews(() => false));
  }

  /** A view that leaves its panel may be on its way into another, or back: so whatever is going on ends first. */
  readonly #releaseSoon = oncePerTask(() => {
    const held = new Set([...this.listRemembered(), ...this.#previews.values()]);
    releaseViews((view) => held.has(view));
  });
}
