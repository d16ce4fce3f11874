import { cdp } from 'vitest/browser';

type TouchInput = {
  type: 'touchStart' | 'touchMove' | 'touchEnd';
  touchPoints: Place[];
  /** When it happens, in seconds since 1970. */
  timestamp: number;
};

declare module 'vitest/browser' {
  interface CDPSession {
    send(method: 'Input.dispatchTouchEvent', input: TouchInput): Promise<void>;
    send(method: 'Page.enable'): Promise<void>;
  }
}

type Place = { x: number; y: number };

/** The middle of an element, in pixels of the window. */
export function middleOf(element: Element): Place {
  const { x, y, width, height } = element.getBoundingClientRect();
  return { x: x + width / 2, y: y + height / 2 };
}

/** Milliseconds between two steps of a gesture, as the browser reads them: a busy machine makes no finger slow. */
const STEP = 16;

/** A real touch: the browser makes of it what it makes on a phone, scrolling and late clicks included. */
export const finger = {
  down: (place: Place) => send(['touchStart', place]),
  move: (place: Place) => send(['touchMove', place]),
  up: () => send(['touchEnd']),
  tap: (element: Element) => send(['touchStart', middleOf(element)], ['touchEnd']),
  /** Moves from the middle of the element by some pixels, in steps as a finger does. */
  drag(element: Element, by: Place) {
    const { x, y } = middleOf(element);
    const moves = [1, 2, 3, 4, 5].map((step): Step => {
      return ['touchMove', { x: x + (by.x * step) / 5, y: y + (by.y * step) / 5 }];
    });
    return send(['touchStart', { x, y }], ...moves, ['touchEnd']);
  },
};

type Step = [type: TouchInput['type'], place?: Place];

/** Sends all steps at once, since waiting for each would take as long as a hold. */
async function send(...steps: Step[]) {
  await cdp().send('Page.enable'); // the first call of all may be overtaken by the next ones
  const now = Date.now();
  // The test's window is a frame in the window of the browser, at times a smaller one.
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect();
  const scale = frame.width ? frame.width / window.innerWidth : 1;
  const inputs = steps.map(([type, place], index) => ({
    type,
    touchPoints: place ? [{ x: frame.x + place.x * scale, y: frame.y + place.y * scale }] : [],
    timestamp: (now + index * STEP) / 1000,
  }));
  await Promise.all(inputs.map((input) => cdp().send('Input.dispatchTouchEvent', input)));
}
