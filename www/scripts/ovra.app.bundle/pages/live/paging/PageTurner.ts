import { GestureConstants } from '../../../libs/GestureConstants';
import { UxConstants } from '../../../libs/UxConstants';
import { wantsLessMotion } from '../../../libs/wantsLessMotion';

/** Of the page's width, beyond which a page that is let go turns. */
const TURNING_SHARE = 1 / 3;

/** How a drag that was let go ends. */
export function decideTurn(
  offset: number,
  width: number,
  velocity: number,
): 'forward' | 'backward' | undefined {
  const isFar = Math.abs(offset) > width * TURNING_SHARE;
  const isFast =
    Math.abs(velocity) >= GestureConstants.swipeVelocity && Math.sign(velocity) === Math.sign(offset);
  if (offset === 0 || !(isFar || isFast)) return undefined;
  return offset < 0 ? 'forward' : 'backward';
}

/**
 * Moves a row of pages across the screen, past React: with the finger while it is down, and then by itself to where the
 * page comes to rest.
 */
export class PageTurner {
  readonly #row: HTMLElement;
  readonly #onRest: () => void;
  #glide: Animation | undefined;

  /** @param onRest called each time the page has come to rest */
  constructor(row: HTMLElement, onRest: () => void) {
    this.#row = row;
    this.#onRest = onRest;
  }

  get width(): number {
    return this.#row.clientWidth;
  }

  /** Where the page is, in pixels from its place. */
  get offset(): number {
    return new DOMMatrix(getComputedStyle(this.#row).transform).m41;
  }

  follow(offset: number): void {
    this.#stop();
    this.#row.style.transform = `translateX(${offset}px)`;
  }

  /** Lets the page glide from a place to its own. */
  settle(offset: number): void {
    this.#stop();
    this.#row.style.transform = '';
    const from = { transform: `translateX(${offset}px)` };
    const duration = wantsLessMotion() ? 0 : UxConstants.animation.slow;
    const glide = this.#row.animate([from, { transform: 'none' }], { duration, easing: 'ease-out' });
    this.#glide = glide;
    glide.onfinish = () => {
      this.#stop();
      this.#onRest();
    };
  }

  #stop(): void {
    const glide = this.#glide;
    this.#glide = undefined;
    if (!glide) return;
    glide.onfinish = null;
    glide.cancel();
  }

  destroy(): void {
    this.#stop();
  }
}
