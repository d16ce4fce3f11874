/*
 * Draws the presets of one camera as buttons, sends the camera to the one that is pressed, and
 * marks it until the camera is moved otherwise. Presets already known are drawn first and replaced
 * when the camera has answered. The steered camera and the chosen id are the state behind each
 * drawing, so both are set before it.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { keyed } from 'lit-html/directives/keyed.js';
import { publish, subscribe } from '../../core/bus';
import { _ } from '../../core/texts';
import { fetchPresets, type NamedPreset, presetsOf } from '../../items/presets';
import { cameraMoves } from '../../systems/cameraMoves';
import type { Steered } from './findSteered';
import { isSteerable } from './isSteerable';
import { showRest } from './showRest';

/** The presets of the camera that the drawer steers. */
export class PresetList {
  readonly element = document.createElement('div');
  #steered: Steered | undefined;
  /** The id of the one to which the camera was sent last, unless something has moved it since. */
  #chosen: string | undefined;

  constructor() {
    this.element.className = 'presetsContainer';
    this.element.role = 'group';
    this.element.ariaLabel = _('PTZ Presets');
    subscribe('panelPtzActionPerformed', (panel, direction) => {
      // Only a message with a direction clears the mark. The one that #goTo publishes has none, so
      // a preset doesn't unmark itself.
      if (direction && panel === this.#steered?.panel) this.#choose(undefined);
    });
  }

  /** Those that are known stand there at once, until the camera has told its present ones. */
  async show(steered: Steered | undefined): Promise<void> {
    this.#steered = steered;
    this.#chosen = undefined;
    const known = steered && presetsOf(steered.camera);
    if (known) this.#draw(known);
    else render(nothing, this.element);
    if (!steered || steered.isWaiting) return;
    const presets = await fetchPresets(steered.camera);
    // Another camera, or none, may have been shown during the wait, and a late answer must not
    // overwrite its list.
    if (this.#steered === steered) this.#draw(presets);
  }

  /**
   * An empty list gives the note, and undefined, which stands for a failed request, gives the
   * message with a retry.
   */
  #draw(presets: readonly NamedPreset[] | undefined): void {
    const isEmpty = presets?.length === 0;
    const rows = isEmpty
      ? html`<p class="note">${_('There are no presets available for the current selection.')}</p>`
      : // A press on one mustn't end on another that has taken its place.
        presets?.map((preset) => keyed(preset.id, this.#row(preset)));
    render(rows ?? this.#failure(), this.element);
  }

  #row(preset: NamedPreset): TemplateResult {
    const { id, name } = preset;
    const isChosen = id === this.#chosen;
    return html`
      <button
        id=${`preset_${id}`}
        class=${isChosen ? 'presetItem selected' : 'presetItem'}
        type="button"
        title=${name}
        aria-current=${isChosen}
        @click=${() => this.#goTo(preset)}
      ><span class="presetId">${id}</span><span class="presetName">${name}</span></button>
    `;
  }

  #failure(): TemplateResult {
    const retry = () => void this.show(this.#steered);
    return html`
      <p class="bad" role="alert">${_('The presets could not be loaded.')}</p>
      <button class="text" type="button" @click=${retry}>${_('Try again')}</button>
    `;
  }

  #goTo(preset: NamedPreset): void {
    // Asked at the press, since the camera may have stopped being steerable after the row was
    // drawn.
    if (!this.#steered || !isSteerable(this.#steered.camera)) return;
    const { panel, camera } = this.#steered;
    cameraMoves.goToPreset(camera, preset.id);
    publish('panelPtzActionPerformed', panel);
    showRest(panel, camera);
    this.#choose(preset.id);
  }

  #choose(id: string | undefined): void {
    const presets = this.#steered && presetsOf(this.#steered.camera);
    // With the same id nothing is redrawn, so the many messages of a moving camera cost nothing
    // once the mark is gone.
    if (!presets || id === this.#chosen) return;
    this.#chosen = id;
    this.#draw(presets);
  }
}
