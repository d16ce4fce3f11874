/*
 * Lays an overlay over a panel, turns a click or keyboard focus into the selection of that panel,
 * and answers requests to begin or end digital PTZ of its camera. What the panel shows is kept in
 * one PanelContent, which the message handlers here and the steering code that is loaded later
 * both read. Selecting and digital PTZ work at once, while the steering waits for the first sign
 * of a user.
 */
import type { DigitalPtzRectangle } from '../../../api-v2/video/DigitalPtzRectangle';
import { publish, subscribe } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import { showDigitalView } from '../../items/digitalViews';
import { isView } from '../../items/isView';
import { loadPersistently } from '../../kit/loadLate';
import type { Rectangle } from '../letterbox';
import { leaveView } from './leaveView';
import { PanelContent } from './PanelContent';

export type PanelPtzConfig = {
  panelNode: HTMLElement;
  panelId: PanelIndex;
  /** Gives the place in the panel where the picture of its camera lies, in pixels; nothing while there is none. */
  findPicture: () => Rectangle | undefined;
  signal?: AbortSignal;
};

/** Until somebody shows a hand in the page, nobody steers. */
const firstHand = new Promise<void>((resolve) => {
  // Capture hears these events even where a handler further down stops them. Resolving a second
  // time has no effect.
  for (const sign of ['pointerover', 'keydown', 'focusin'])
    addEventListener(sign, () => resolve(), { capture: true, once: true });
});

/** Lies over the picture of one panel, and steers what it shows. */
export class PanelPtz {
  readonly #panel: PanelIndex;
  readonly #content: PanelContent;

  constructor({ panelNode, panelId, findPicture, signal }: PanelPtzConfig) {
    const container = document.createElement('div');
    container.className = 'PTZ';
    const overlay = document.createElement('div');
    overlay.className = 'manualPTZ';
    container.append(overlay);
    panelNode.append(container);

    this.#panel = panelId;
    this.#content = new PanelContent(panelId, findPicture, signal);
    // The promise is shared by all panels, so one that is built after the first sign loads its
    // steering straight away. The signal is asked again after the loading, since the panel may
    // have gone in the meantime.
    void firstHand
      .then(() =>
        loadPersistently(
          () => import('./letSteer'),
          () => !signal?.aborted,
        ),
      )
      .then((late) => signal?.aborted || late?.letSteer(this.#content, panelNode, overlay, signal));
    this.#handleMessages(signal);
    overlay.addEventListener('click', () => this.#select(), { signal });
    // A press brings the focus as well, and its click follows.
    panelNode.addEventListener('focus', () => panelNode.matches(':focus-visible') && this.#select(), {
      signal,
    });
  }

  #handleMessages(signal?: AbortSignal): void {
    const content = this.#content;
    const isMine = (panel: PanelIndex) => panel === this.#panel;
    const onCreate = (panel: PanelIndex, kind: string, rectangle?: DigitalPtzRectangle) => {
      const start = rectangle && { rectangle };
      if (isMine(panel) && content.camera)
        void showDigitalView({ panel, camera: content.camera, kind, start });
    };
    const onDestroy = (panel: PanelIndex) => {
      // Only a view can be left. Where the panel shows the camera itself, the request does
      // nothing.
      if (isMine(panel) && content.camera && isView(content.camera)) leaveView(panel, content.camera);
    };
    subscribe('createPanelDigitalPtz', onCreate, signal);
    subscribe('destroyPanelDigitalPtz', onDestroy, signal);
  }

  #select(): void {
    const { camera, map } = this.#content;
    if (camera || map) publish('selectedPanel', this.#panel);
  }
}
