import { digitalPtzTypes } from '../../../api-v2/head/mediaTypes';
import { Camera } from '../../../api-v2/video/Camera';
import { publish, subscribe } from '../../core/bus';
import { isView } from '../../items/isView';
import { readRectangle, rectangleOf } from '../../items/shownPart';
import { state } from '../../state/state';
import { isSame } from '../sourceOf';
import { findPanel, isPlayerShown } from './panels';

type EndedView = {
  readonly view: Camera;
  /** Resolves when it is known what it showed in the end: the user may have moved it just before. */
  readonly isKnown: Promise<unknown>;
};

const DONE = Promise.resolve();

/** Such a view has no rectangle. */
const isDewarped = (view: Camera): boolean => view.digitalPtzType === digitalPtzTypes.dewarp;

/**
 * The digital-PTZ views through which the panels show a search. They end with it, and with the panel when the user looks at other
 * cameras. Whatever shows their camera next gets them anew, also when one follows the other quickly.
 */
export class SearchViews {
  /** Those of the panels, which keep them while the user looks at something else. */
  readonly #open = new Set<Camera>();
  /** They have gone with their search. A panel that is shown again may still bring one of these. */
  readonly #ended = new WeakSet<Camera>();
  #waiting: readonly EndedView[] = [];

  constructor() {
    subscribe('panelAttachedItem', (_panel, item) => {
      const isNew = isPlayerShown() && item instanceof Camera && isView(item) && !this.#ended.has(item);
      if (isNew) this.#open.add(item);
    });
    subscribe('panelDetachedItem', (_panel, item) => {
      const isGone =
        isPlayerShown() && item instanceof Camera && !state.currentPanelItems.items.includes(item);
      if (isGone && this.#open.delete(item))
        this.#waiting = [...this.#waiting, { view: item, isKnown: DONE }];
    });
    subscribe('panelDigitalPtzCreated', (_panel, created) => {
      this.#waiting = this.#waiting.filter(({ view }) => !isSame(view, created));
    });
    // Those that the user has closed stay closed.
    subscribe('panelDigitalPtzDestroyed', (_panel, camera) => {
      this.#waiting = this.#waiting.filter(({ view }) => this.#ended.has(view) || !isSame(view, camera));
    });
  }

  /** Gives the view through which a camera is shown or, where there is none, the camera itself. */
  find(camera: Camera): Camera {
    return [...this.#open].find((view) => isSame(view, camera)) ?? camera;
  }

  /** To be called while the web service still has them. Resolves when they may go, since it is known what they showed. */
  async end(): Promise<void> {
    const ended = [...this.#open].map((view) => ({
      view,
      isKnown: isDewarped(view) ? DONE : readRectangle(view),
    }));
    this.#open.clear();
    for (const { view } of ended) this.#ended.add(view);
    this.#waiting = [...this.#waiting, ...ended];
    await Promise.all(ended.map(({ isKnown }) => isKnown));
  }

  /** @param isWanted whether the search is still there for which they are made */
  async renew(isWanted: () => boolean): Promise<void> {
    const isSearched = (view: Camera) => state.searched?.cameras.some((camera) => isSame(camera, view));
    this.#waiting = this.#waiting.filter(({ view }) => isSearched(view));
    for (const { view, isKnown } of this.#waiting) {
      await isKnown;
      const panel = isWanted() ? findPanel(view) : undefined;
      const rectangle = isDewarped(view) ? undefined : rectangleOf(view);
      if (panel !== undefined) publish('createPanelDigitalPtz', panel, view.digitalPtzType ?? '', rectangle);
    }
  }
}
