import { formatString } from '@brinmoor/localization/formatString';
import { html, render } from 'lit-html';
import { publish, subscribe } from '../../core/bus';
import { elementOf, type NodeConfig } from '../../core/elements';
import { _ } from '../../core/texts';
import { type Mode, mode } from '../../core/types';
import { isView } from '../../items/isView';
import { Dialog, dialogTitle } from '../../kit/Dialog';
import { loadLate } from '../../kit/loadLate';
import { isSteerable } from './isSteerable';
import { listOffered, type Steered } from './offered';
import type { PtzPad } from './PtzPad';

/** By this name messages show and hide the dialog. */
export const ptzControlsDialog = 'ptzControlsDialog';

/**
 * The drawer that steers one of the cameras in the panels, and frames its panel. It is open only as long as there is one. What
 * it holds comes when it is first opened.
 */
export class PtzControlsDialog {
  readonly #node: HTMLElement;
  readonly #content = document.createElement('div');
  #pad: PtzPad | undefined;
  #isOpen = false;
  #selected: Steered | undefined;

  constructor({ node }: NodeConfig) {
    this.#node = elementOf(node);
    this.#content.className = 'dialogContent';
    this.#draw();
    new Dialog({ node: this.#node, name: ptzControlsDialog });
    this.#handleMessages();
  }

  #handleMessages(): void {
    const hide = () => publish('hideDialog', ptzControlsDialog);
    subscribe(
      'showPtzControlsDialog',
      () => listOffered().length > 0 && publish('showDialog', ptzControlsDialog),
    );
    subscribe('hidePtzControlsDialog', hide);
    subscribe('setPtzControlsPanel', (asked) => {
      const steered = this.#isOpen && listOffered().find(({ panel }) => panel === asked);
      if (steered) this.#select(steered);
    });
    subscribe('panelDetachedItem', (panel, item) => {
      if (item && item === this.#selected?.camera) this.#selectFirst((other) => other.panel !== panel);
    });
    subscribe('modeChange', (changed) => this.#changeMode(changed));
    subscribe('dialogShown', (name) => name === ptzControlsDialog && this.#onShown());
    subscribe('dialogHidden', (name) => {
      if (name !== ptzControlsDialog) return;
      this.#isOpen = false;
      this.#select(undefined);
    });
    subscribe('panelZoomed', () => this.#frame());
    subscribe('panelLayoutChanged', () => this.#frame());
  }

  #onShown(): void {
    this.#isOpen = true;
    this.#selectFirst();
    if (!this.#pad) void this.#load();
  }

  async #load(): Promise<void> {
    const loaded = await loadLate(() => import('./PtzPad'));
    if (!loaded) return publish('hideDialog', ptzControlsDialog); // the next click tries again
    this.#pad ??= new loaded.PtzPad(this.#content);
    this.#pad.steer(this.#selected);
  }

  #changeMode(changed: Mode): void {
    if (!this.#selected) return;
    if (changed === mode.configuration) publish('hideDialog', ptzControlsDialog);
    else if (!isSteerable(this.#selected.camera)) this.#selectFirst();
  }

  #selectFirst(isMeant: (offered: Steered) => boolean = () => true): void {
    const first = listOffered().find(isMeant);
    if (first) this.#select(first);
    else publish('hideDialog', ptzControlsDialog);
  }

  #select(steered: Steered | undefined): void {
    if (this.#selected) publish('removeFrameBorderPanel', this.#selected.panel, 'steered');
    this.#selected = steered;
    this.#frame();
    this.#draw();
    this.#pad?.steer(steered);
  }

  #frame(): void {
    if (this.#selected)
      publish('setFrameBorderPanel', this.#selected.panel, 'var(--frame-steered)', 'steered');
  }

  #draw(): void {
    const camera = this.#selected?.camera;
    const name = camera && isView(camera) ? formatString(_('Digital {0}'), [camera.name]) : camera?.name;
    render(html`${dialogTitle('pan_tilt_zoom', name ?? _('PTZ controls'))}${this.#content}`, this.#node);
  }
}
