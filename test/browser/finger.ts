import { cdp } from 'vitest/browser';

declare module 'vitest/browser' {
  interface CDPSession {
    send(method: 'Input.dispatchTouchEvent', touch: { type: string; touchPoints: Place[] }): Promise<void>;
  }
}

type Place = { x: number; y: number };

/** The middle of an element, in pixels of the window. */
export function middleOf(element: Element): Place {
  const { x, y, width, height } = element.getBoundingClientRect();
  return { x: x + width / 2, y: y + height / 2 };
}

/** A real touch: the browser makes of it what it makes on a phone, scrolling and late clicks included. */
export const finger = {
  down: (place: Place) => touch('touchStart', [place]),
  move: (place: Place) => touch('touchMove', [place]),
  up: () => touch('touchEnd', []),
  async tap(element: Element, milliseconds = 0) {
    await finger.down(middleOf(element));
    if (milliseconds) await new Promise((resolve) => setTimeout(resolve, milliseconds));
    await finger.up();
  },
  /** Moves from the middle of the element by some pixels, in steps as a finger does. */
  async drag(element: Element, by: Place) {
    const { x, y } = middleOf(element);
    await finger.down({ x, y });
    for (let step = 1; step <= 5; step += 1) {
      await finger.move({ x: x + (by.x * step) / 5, y: y + (by.y * step) / 5 });
    }
    await finger.up();
  },
};

/** The test's window is a frame in the window of the browser, at times a smaller one. */
async function touch(type: 'touchStart' | 'touchMove' | 'touchEnd', places: readonly Place[]) {
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect();
  const scale = frame.width ? frame.width / window.innerWidth : 1;
  const touchPoints = places.map(({ x, y }) => ({ x: frame.x + x * scale, y: frame.y + y * scale }));
  await cdp().send('Input.dispatchTouchEvent', { type, touchPoints });
}
