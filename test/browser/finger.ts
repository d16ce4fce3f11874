import { cdp } from 'vitest/browser';
import { UxConstants } from '../../www/scripts/ovra.app.bundle/libs/UxConstants';

type Place = { x: number; y: number };
/** Seconds since 1970. */
type Timed = { timestamp: number };
type Touch = {
  type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel';
  touchPoints: (Place & { id?: number })[];
};
type MouseMove = Place & {
  type: 'mousePressed' | 'mouseMoved' | 'mouseReleased';
  button: 'left';
  clickCount: 1;
  /** A hand presses; some screen readers don't. */
  force: 0.5 | 0;
};

declare module 'vitest/browser' {
  interface CDPSession {
    send(method: 'Input.dispatchTouchEvent', input: Touch & Timed): Promise<void>;
    send(method: 'Input.dispatchMouseEvent', input: MouseMove & Timed): Promise<void>;
    send(method: 'Page.enable'): Promise<void>;
  }
}

/** The middle of an element, in pixels of the window. */
export function middleOf(element: Element): Place {
  const { x, y, width, height } = element.getBoundingClientRect();
  return { x: x + width / 2, y: y + height / 2 };
}

/** From the middle of an element by some pixels, in steps as a hand moves. */
function pathOf(element: Element, by: Place): [start: Place, ...others: Place[]] {
  const { x, y } = middleOf(element);
  const others = [1, 2, 3, 4, 5].map((step) => ({ x: x + (by.x * step) / 5, y: y + (by.y * step) / 5 }));
  return [{ x, y }, ...others];
}

const touch = (type: Touch['type'], ...places: Place[]): Touch => ({
  type,
  touchPoints: places.map(toWindowOfBrowser),
});
const sendTouches = (...touches: Touch[]) =>
  sendAll(touches, (input) => cdp().send('Input.dispatchTouchEvent', input));

/**
 * A real touch: the browser makes of it what it makes on a phone, scrolling and late clicks included. Further places
 * are those of further fingers; one that a later call leaves out rests.
 */
export const finger = {
  down: (...places: Place[]) => sendTouches(touch('touchStart', ...places)),
  move: (...places: Place[]) => sendTouches(touch('touchMove', ...places)),
  /** Puts a finger down and moves it, at once: one that rests for long is a hold. */
  slide: (from: Place, ...others: Place[]) =>
    sendTouches(touch('touchStart', from), ...others.map((place) => touch('touchMove', place))),
  /** Lifts all fingers. */
  up: () => sendTouches(touch('touchEnd')),
  /** The phone takes all fingers over, as when a call comes in. */
  lose: () => sendTouches(touch('touchCancel')),
  /** Lifts the second finger alone, from the place where it is. */
  liftSecond: (place: Place) =>
    sendTouches({ type: 'touchEnd', touchPoints: [{ ...toWindowOfBrowser(place), id: 1 }] }),
  tap: (element: Element) => sendTouches(touch('touchStart', middleOf(element)), touch('touchEnd')),
  /** Rests on an element for longer than a tap takes, and may then go to another one. */
  async hold(element: Element, target?: Element) {
    await finger.down(middleOf(element));
    await new Promise((resolve) => setTimeout(resolve, UxConstants.gesture.pressMinimumDuration + 100));
    if (target) await finger.move(middleOf(target));
    await finger.up();
  },
  drag(element: Element, by: Place) {
    const [start, ...others] = pathOf(element, by);
    return sendTouches(
      touch('touchStart', start),
      ...others.map((place) => touch('touchMove', place)),
      touch('touchEnd'),
    );
  },
};

const sendMouse = (moves: [type: MouseMove['type'], place: Place][], force: MouseMove['force'] = 0.5) =>
  sendAll(
    moves.map(([type, place]) => ({
      type,
      ...toWindowOfBrowser(place),
      button: 'left' as const,
      clickCount: 1 as const,
      force,
    })),
    (input) => cdp().send('Input.dispatchMouseEvent', input),
  );

/** Some screen readers press as a mouse would, but without any force. */
export const pressByReader = (element: Element): Promise<void> =>
  sendMouse(
    [
      ['mousePressed', middleOf(element)],
      ['mouseReleased', middleOf(element)],
    ],
    0,
  );

/** As VoiceOver does in Safari, pens do everywhere, and real fingers on some phones with Android. */
export function pressWithoutSize(element: Element, pointerType: 'touch' | 'pen'): void {
  const { x: clientX, y: clientY } = middleOf(element);
  const press = { clientX, clientY, bubbles: true, cancelable: true, isPrimary: true, detail: 1 };
  const pointer = { ...press, pointerId: 9, pointerType, width: 0, height: 0 };
  element.dispatchEvent(new PointerEvent('pointerdown', { ...pointer, buttons: 1 }));
  element.dispatchEvent(new PointerEvent('pointerup', pointer));
  element.dispatchEvent(new PointerEvent('click', pointer));
}

/** The mouse with its main button held, step by step. */
export const mouse = {
  down: (place: Place) => sendMouse([['mousePressed', place]]),
  move: (place: Place) => sendMouse([['mouseMoved', place]]),
  slide: (from: Place, to: Place) =>
    sendMouse([
      ['mousePressed', from],
      ['mouseMoved', to],
    ]),
  up: (place: Place) => sendMouse([['mouseReleased', place]]),
};

/** Ends in a click where the mouse is still on the element. */
export function dragWithMouse(element: Element, by: Place): Promise<void> {
  const [start, ...others] = pathOf(element, by);
  return sendMouse([
    ['mousePressed', start],
    ...others.map((place): [MouseMove['type'], Place] => ['mouseMoved', place]),
    ['mouseReleased', others.at(-1) ?? start],
  ]);
}

/** A click in passing: the mouse still glides when it is pressed, and goes on. */
export function clickInPassing(element: Element, by: Place): Promise<void> {
  const { x, y } = middleOf(element);
  const end = { x: x + by.x, y: y + by.y };
  return sendMouse([
    ['mousePressed', { x, y }],
    ['mouseMoved', end],
    ['mouseReleased', end],
  ]);
}

/** The test's window is a frame in the window of the browser, at times a smaller one. */
function toWindowOfBrowser({ x, y }: Place): Place {
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect();
  const scale = frame.width ? frame.width / window.innerWidth : 1;
  return { x: frame.x + x * scale, y: frame.y + y * scale };
}

/** Milliseconds between two steps of a gesture, as the browser reads them: a busy machine makes no hand slow. */
const STEP = 16;

/**
 * Sends all steps at once, since waiting for each would take as long as a hold. Afterwards the page has heard of them: the
 * browser may answer before that, and hands moves over with the next frame.
 */
async function sendAll<Input>(inputs: Input[], send: (input: Input & Timed) => Promise<void>): Promise<void> {
  await cdp().send('Page.enable'); // the first call of all may be overtaken by the next ones
  const now = Date.now();
  await Promise.all(inputs.map((input, index) => send({ ...input, timestamp: (now + index * STEP) / 1000 })));
  await new Promise(requestAnimationFrame);
}
