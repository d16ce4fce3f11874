import { render } from 'lit-html';
import type { DigitalPtzRectangle } from '../../../api-v2/video/DigitalPtzRectangle';
import { publish, subscribe } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import { showDigitalView } from '../../items/digitalViews';
import { isView } from '../../items/isView';
import type { Rectangle } from '../letterbox';
import { drawAreas } from './areas';
import { leaveView } from './leaveView';
import { PanelContent } from './PanelContent';
import { showCursors } from './showCursors';
import { steerWithKeyboard } from './steerWithKeyboard';
import { steerWithPointer } from './steerWithPointer';
import { steerWithWheel } from './steerWithWheel';

export type PanelPtzConfig = {
  panelNode: HTMLElement;
  panelId: PanelIndex;
  /** Gives the place in the panel where the picture of its camera lies, in pixels; nothing while there is none. */
  findPicture: () => Rectangle | undefined;
  signal?: AbortSignal;
};

/** Lies over the picture of one panel, and steers what it shows. */
export class PanelPtz {
  readonly #panel: PanelIndex;
  readonly #content: PanelContent;

  constructor({ panelNode, panelId, findPicture, signal }: PanelPtzConfig) {
    const container = document.createElement('div');
    container.className = 'PTZ';
    const overlay = document.createElement('div');
    overlay.className = 'manualPTZ';
    render(drawAreas(), overlay);
    container.append(overlay);
    panelNode.append(container);

    this.#panel = panelId;
    this.#content = new PanelContent(panelId, findPicture, signal);
    showCursors(this.#content, overlay, signal);
    steerWithPointer(this.#content, overlay, signal);
    steerWithWheel(this.#content, panelNode, signal);
    steerWithKeyboard(this.#content, panelNode, signal);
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
      if (isMine(panel) && content.camera)
        void showDigitalView({ panel, camera: content.camera, kind, rectangle });
    };
    const onDestroy = (panel: PanelIndex) => {
      if (isMine(panel) && content.camera && isView(content.camera)) leaveView(panel, content.camera);
    };
    subscribe('createPanelDigitalPtz', onCreate, signal);
    subscribe('destroyPanelDigitalPtz', onDestroy, signal);
  }

  #select(): void {
    const { camera, map } = this.#content;
    if (camera || map.hasMap) publish('selectedPanel', this.#panel);
  }
}
