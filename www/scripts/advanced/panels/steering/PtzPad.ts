import { handOf } from '@brinmoor/presses';
import { html, render, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { ptzDirections } from '../../../api-v2/head/mediaTypes';
import { publish, subscribe } from '../../core/bus';
import { _, N_ } from '../../core/texts';
import { type GlyphName, glyph } from '../../kit/glyph';
import { isFree } from '../../kit/pointer/claimPress';
import { cameraMoves } from '../../systems/cameraMoves';
import type { Steered } from './findSteered';
import { followWithin } from './followWithin';
import { Hold } from './Hold';
import { holdWithKey } from './holdWithKey';
import { isSteerable } from './isSteerable';
import { PresetList } from './PresetList';

type Control = readonly [className: string, direction: string, name: string, picture?: GlyphName];

/** Row by row. Their glyph points to the left, and the style sheet turns it. */
const arrows: readonly Control[] = [
  ['btnUpLeft', ptzDirections.upLeft, N_('Up left')],
  ['btnUp', ptzDirections.up, N_('Up')],
  ['btnUpRight', ptzDirections.upRight, N_('Up right')],
  ['btnLeft', ptzDirections.left, N_('Left')],
  ['btnRight', ptzDirections.right, N_('Right')],
  ['btnDownLeft', ptzDirections.downLeft, N_('Down left')],
  ['btnDown', ptzDirections.down, N_('Down')],
  ['btnDownRight', ptzDirections.downRight, N_('Down right')],
];
const zooms: readonly Control[] = [
  ['zoomIn', ptzDirections.zoomIn, N_('Zoom in'), 'zoom_in'],
  ['zoomOut', ptzDirections.zoomOut, N_('Zoom out'), 'zoom_out'],
];

/** Percent: what shows until somebody sets a camera's speed, since the web service doesn't tell it. */
const UNKNOWN_SPEED = 50;

/** Milliseconds for which a button acts that was pressed without a hand, as by a screen reader. */
const NUDGE = 500;

/** What the drawer holds: the directions, the speed and the presets of one camera. */
export class PtzPad {
  readonly #place: HTMLElement;
  readonly #presets = new PresetList();
  #steered: Steered | undefined;
  #hold: Hold | undefined;

  constructor(place: HTMLElement) {
    this.#place = place;
    subscribe('cameraPtzSpeedChanged', () => this.#draw());
  }

  /** Turns to another camera, or to none, and waits for one that can't be steered now. The one before stops. */
  steer(steered: Steered | undefined): void {
    this.#hold?.end();
    this.#steered = steered;
    this.#place.inert = steered?.isWaiting === true;
    this.#presets.show(steered);
    this.#draw();
  }

  #draw(): void {
    const speed = this.#steered?.camera.getPtzSpeed() ?? UNKNOWN_SPEED;
    render(
      html`
        <div class="ptzControls">${arrows.map((control) => this.#button(control))}</div>
        <div class="ptzZoom">${zooms.map((control) => this.#button(control))}</div>
        <label class="speed note">
          ${_('Speed')}
          <input
            class="ptzSpeedSlider"
            type="range"
            min="0"
            max="100"
            .value=${live(`${speed}`)}
            @change=${(event: Event) => this.#setSpeed(event.target as HTMLInputElement)}
          />
        </label>
        ${this.#presets.element}
      `,
      this.#place,
    );
  }

  #button([className, direction, name, picture = 'back_arrow']: Control): TemplateResult {
    const text = _(name);
    // A press acts from its beginning to its end, and so its click, or a menu, would come too late.
    const keep = (event: Event) => event.preventDefault();
    return html`
      <button
        class=${className}
        type="button"
        title=${text}
        aria-label=${text}
        @pointerdown=${(event: PointerEvent) => this.#onPress(event, direction)}
        @keydown=${(event: KeyboardEvent) => this.#onKey(event, direction)}
        @keyup=${(event: KeyboardEvent) => event.key === ' ' && keep(event)}
        @click=${(click: MouseEvent) => !handOf(click) && this.#nudge(direction)}
        @contextmenu=${keep}
      >${glyph(picture)}</button>
    `;
  }

  #move(direction: string): Hold | undefined {
    if (!this.#steered || !isSteerable(this.#steered.camera)) return undefined;
    const hold = new Hold(this.#steered.panel, this.#steered.camera);
    hold.move(direction);
    this.#hold = hold;
    return hold;
  }

  #onPress(press: PointerEvent, direction: string): void {
    const button = press.currentTarget;
    const hold = isFree(press) && button instanceof Element && this.#move(direction);
    if (hold) followWithin(press, button, { onEnd: () => hold.end(), signal: hold.signal });
  }

  #onKey(event: KeyboardEvent, direction: string): void {
    if (event.key !== ' ' && event.key !== 'Enter') return;
    event.preventDefault();
    const hold = event.repeat ? undefined : this.#move(direction);
    if (!hold) return;
    holdWithKey(event, hold);
    event.target?.addEventListener('blur', () => hold.end(), { signal: hold.signal });
  }

  #nudge(direction: string): void {
    const hold = this.#move(direction);
    setTimeout(() => hold?.end(), NUDGE);
  }

  #setSpeed({ valueAsNumber }: HTMLInputElement): void {
    const camera = this.#steered?.camera;
    if (!camera) return;
    cameraMoves.attempt(camera, () => camera.setPtzSpeed(valueAsNumber));
    publish('cameraPtzSpeedChanged', camera);
  }
}
