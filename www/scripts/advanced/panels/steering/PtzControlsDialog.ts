import { formatString } from '@brinmoor/localization/formatString';
import { html, render } from 'lit-html';
import { publish, subscribe } from '../../core/bus';
import { elementOf, type NodeConfig } from '../../core/elements';
import { _ } from '../../core/texts';
import { followMeant } from '../../items/findMeant';
import { isView } from '../../items/isView';
import { Dialog, dialogTitle } from '../../kit/Dialog';
import { loadLate } from '../../kit/loadLate';
import { findSteered, type Steered } from './findSteered';
import type { PtzPad } from './PtzPad';

/** By this name messages show and hide the dialog. */
export const ptzControlsDialog = 'ptzControlsDialog';

/**
 * The drawer that steers the camera that is meant, and frames its panel. It is open only as long as there is one. What it holds
 * comes when it is first opened.
 */
export class PtzControlsDialog {
  readonly #node: HTMLElement;
  readonly #content = document.createElement('div');
  #pad: PtzPad | undefined;
  #isOpen = false;
  /** What the open drawer says that it steers. */
  #steered: Steered | undefined;

  constructor({ node }: NodeConfig) {
    this.#node = elementOf(node);
    this.#content.className = 'dialogContent';
    this.#draw();
    new Dialog({ node: this.#node, name: ptzControlsDialog });
    this.#handleMessages();
  }

  #handleMessages(): void {
    subscribe('showPtzControlsDialog', () => findSteered() && publish('showDialog', ptzControlsDialog));
    subscribe('hidePtzControlsDialog', () => publish('hideDialog', ptzControlsDialog));
    subscribe('setPtzControlsPanel', (panel) => this.#isOpen && publish('selectedPanel', panel));
    followMeant(() => this.#isOpen && this.#follow());
    subscribe('dialogShown', (name) => name === ptzControlsDialog && this.#onShown());
    subscribe('dialogHidden', (name) => {
      if (name !== ptzControlsDialog) return;
      this.#isOpen = false;
      this.#steer(undefined);
    });
  }

  #onShown(): void {
    this.#isOpen = true;
    this.#follow();
    if (!this.#pad) void this.#load();
  }

  async #load(): Promise<void> {
    const loaded = await loadLate(() => import('./PtzPad'));
    if (!loaded) return publish('hideDialog', ptzControlsDialog); // the next click tries again
    this.#pad ??= new loaded.PtzPad(this.#content);
    this.#pad.steer(this.#steered);
  }

  #follow(): void {
    const steered = findSteered();
    if (!steered) {
      publish('hideDialog', ptzControlsDialog);
      return;
    }
    const { panel, camera, isWaiting } = this.#steered ?? {};
    if (panel !== steered.panel || camera !== steered.camera || isWaiting !== steered.isWaiting)
      this.#steer(steered);
    else this.#draw(); // it may have another name
    // A panel loses its frames whenever it begins anew.
    publish('setFrameBorderPanel', steered.panel, 'var(--frame-steered)', 'steered');
  }

  #steer(steered: Steered | undefined): void {
    if (this.#steered) publish('removeFrameBorderPanel', this.#steered.panel, 'steered');
    this.#steered = steered;
    this.#draw();
    this.#pad?.steer(steered);
  }

  #draw(): void {
    const camera = this.#steered?.camera;
    const name = camera && isView(camera) ? formatString(_('Digital {0}'), [camera.name]) : camera?.name;
    render(html`${dialogTitle('pan_tilt_zoom', name ?? _('PTZ controls'))}${this.#content}`, this.#node);
  }
}
