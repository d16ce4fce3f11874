import { findElement, waitForRest } from '../../test/node/engines/insidePage.js';
import { waitFor } from '../../test/node/engines/waitFor';
import { DESKTOP } from '../Chromium';
import type { Tab } from '../Tab';

export type Place = { x: number; y: number };

const MIDDLE: Place = { x: DESKTOP.width / 2, y: DESKTOP.height / 2 };

/** Pixels a second, unless told otherwise. */
const SPEED = 3000;

/** Touches the page of a tab as a user does. */
export class Finger {
  readonly #tab: Tab;

  constructor(tab: Tab) {
    this.#tab = tab;
  }

  /** The middle of a button, or of what another selector fits, once it is there and at rest. An empty name fits any. */
  async find(name: string, selector = 'button'): Promise<Place> {
    const wanted = JSON.stringify([selector, name]);
    const find = `(${findElement})(...${wanted}).getBoundingClientRect().toJSON()`;
    await waitFor(name || selector, () => this.#tab.evaluate(find));
    await this.#tab.evaluate(`(${waitForRest})()`);
    const { x, y, width, height } = await this.#tab.evaluate<Place & { width: number; height: number }>(find);
    return { x: x + width / 2, y: y + height / 2 };
  }

  async tap(place: Place): Promise<void> {
    await this.#tab.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [place] });
    await this.#tab.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  }

  async tapButton(name: string): Promise<void> {
    await this.tap(await this.find(name));
  }

  /** Moves to the right, or by a negative distance to the left. */
  async swipe(distance: number, from = MIDDLE, speed = SPEED): Promise<void> {
    await this.#tab.send('Input.synthesizeScrollGesture', {
      ...from,
      xDistance: distance,
      speed,
      preventFling: true,
      gestureSourceType: 'touch',
    });
  }

  /** Moves two fingers apart, or by a factor below 1 towards each other. */
  async spread(scaleFactor: number, around = MIDDLE): Promise<void> {
    const pinch = { ...around, scaleFactor, gestureSourceType: 'touch' };
    await this.#tab.send('Input.synthesizePinchGesture', pinch);
  }
}
