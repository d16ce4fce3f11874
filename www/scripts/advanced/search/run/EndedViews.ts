import { digitalPtzTypes } from '../../../api-v2/head/mediaTypes';
import type { Camera } from '../../../api-v2/video/Camera';
import { publish, subscribe } from '../../core/bus';
import { readRectangle, rectangleOf } from '../../items/digitalViews';
import { isSame } from '../sourceOf';
import { findPanel } from './panels';

type EndedView = {
  readonly view: Camera;
  /** Resolves when it is known what it showed in the end: the user may have moved it just before. */
  readonly isKnown: Promise<unknown>;
};

const DONE = Promise.resolve();

/** Such a view has no rectangle. */
const isDewarped = (view: Camera): boolean => view.digitalPtzType === digitalPtzTypes.dewarp;

/** Digital-PTZ views end with their search. The next one gets them anew, also when one follows the other quickly. */
export class EndedViews {
  #waiting: readonly EndedView[] = [];

  constructor() {
    subscribe('panelDigitalPtzCreated', (_panel, created) => {
      this.#waiting = this.#waiting.filter(({ view }) => !isSame(view, created));
    });
  }

  /** Must hear of them while the web service still has them. Resolves when they may end, since it is known what they showed. */
  async add(views: readonly Camera[]): Promise<void> {
    const ended = views.map((view) => ({ view, isKnown: isDewarped(view) ? DONE : readRectangle(view) }));
    this.#waiting = [...this.#waiting, ...ended];
    await Promise.all(ended.map(({ isKnown }) => isKnown));
  }

  /** @param isWanted whether the search is still there for which they are made */
  async renew(isWanted: () => boolean): Promise<void> {
    this.#waiting = this.#waiting.filter(({ view }) => findPanel(view) !== undefined);
    for (const { view, isKnown } of this.#waiting) {
      await isKnown;
      const panel = isWanted() ? findPanel(view) : undefined;
      const rectangle = isDewarped(view) ? undefined : rectangleOf(view);
      if (panel !== undefined) publish('createPanelDigitalPtz', panel, view.digitalPtzType ?? '', rectangle);
    }
  }
}
