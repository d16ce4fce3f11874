/** Milliseconds. A list that has moved so shortly before still runs. */
const STILL_RUNNING = 100;

let lastScroll: Event | undefined;
window.addEventListener(
  'scroll',
  (event) => {
    lastScroll = event;
  },
  true,
);

/** Whether a finger only stops the list that runs under it, and means nothing in the list. */
export const stopsScrolling = (down: PointerEvent): boolean =>
  lastScroll?.target instanceof Node &&
  down.timeStamp - lastScroll.timeStamp < STILL_RUNNING &&
  down.composedPath().includes(lastScroll.target);
