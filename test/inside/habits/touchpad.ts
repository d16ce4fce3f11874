/** Milliseconds from one event of a touchpad to the next. */
const FRAME = 16;

/** How the sizes of its events fall once the fingers have left. */
const FRICTION = 0.95;

/** What a wheel or a touchpad tells at a time, in milliseconds. */
export const turnWheel = (time: number, deltaY: number, options?: WheelEventInit): WheelEvent =>
  Object.defineProperty(
    new WheelEvent('wheel', { deltaY, bubbles: true, cancelable: true, ...options }),
    'timeStamp',
    { value: time },
  );

/**
 * What a touchpad tells of a swipe with two fingers, which leave soon: it goes on for more than a second, and no event says so.
 *
 * @param fastest pixels of the largest event, negative upwards
 */
export function swipeTouchpad(fastest: number, start = performance.now()): WheelEvent[] {
  const sizes = [fastest / 4, fastest / 2];
  for (let size = fastest; Math.abs(size) >= 1; size *= FRICTION) sizes.push(size);
  return sizes.map((size, index) => turnWheel(start + index * FRAME, Math.round(size)));
}
