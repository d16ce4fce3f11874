import { html, render } from 'lit-html';
import { _ } from '../../core/texts';

/** Where the search stands: a line over the ruler and the rows, with its time. */
export class TimePointer {
  /** The element that can be taken and focused. */
  readonly handle: HTMLElement;
  readonly #slider: HTMLElement;
  readonly #mark: HTMLElement;

  /** @param slider as wide as the scale */
  constructor(slider: HTMLElement) {
    this.#slider = slider;
    render(
      html`
        <div class="timelineSliderHandle" role="slider" tabindex="0" aria-label=${_('Time')}>
          <div class="timelineSliderHandleCenter"></div>
          <div class="sliderTimeMark"></div>
        </div>
      `,
      slider,
    );
    const find = (selector: string) =>
      slider.querySelector<HTMLElement>(selector) ?? document.createElement('div');
    this.handle = find('.timelineSliderHandle');
    this.#mark = find('.sliderTimeMark');
    // The time is there to take the pointer by. It reaches over other times, for which a click must not count.
    this.#mark.addEventListener('click', (click) => click.stopPropagation());
    this.handle.ariaValueMin = '0';
    this.handle.ariaValueMax = '100';
    this.hide();
  }

  /** Where the line stands in the window, in pixels. */
  get x(): number {
    const { left, width } = this.handle.getBoundingClientRect();
    return left + width / 2;
  }

  /**
   * @param share from 0 at the beginning of the scale to 1 at its end
   * @param isRunning whether the search plays. Then a screen reader would say each second to whoever has the focus here.
   */
  show(share: number, text: string, isRunning: boolean): void {
    const place = Math.min(1, Math.max(0, share));
    this.#slider.hidden = false;
    this.handle.style.setProperty('--share', `${place}`);
    this.#mark.textContent = text;
    if (isRunning && this.handle === document.activeElement) return;
    this.handle.ariaValueNow = `${Math.round(place * 100)}`;
    this.handle.ariaValueText = text;
  }

  hide(): void {
    this.#slider.hidden = true;
  }
}
