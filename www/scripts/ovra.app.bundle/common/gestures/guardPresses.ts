import { handOf } from '@brinmoor/presses';
import { UxConstants } from '../../libs/UxConstants';
import { reviewPlaces, watchPlace } from './watchPlaces';

export type PressGuard = {
  /** Tells after each drawing what a press does, and whether there is anything to do. */
  update(identity: string, isDisabled: boolean): void;
  /** Whether the user can have meant what the click of a press does. */
  accepts(click: MouseEvent): boolean;
  stop(): void;
};

/**
 * Keeps a control from doing what nobody has had the time to read. It takes no press that has begun less than
 * `timeout.fast` after it has appeared, has come to do something else, has moved, or was disabled.
 */
export function guardPresses(element: HTMLElement): PressGuard {
  const listening = new AbortController();
  let current: { identity: string; isDisabled: boolean } | undefined;
  let freeAt = 0;
  let timer: number | undefined;
  /** When the press began that has not been judged yet. On the clock of `performance.now()`, as are all events. */
  let pressedAt: number | undefined;

  const show = () => {
    // Only for those who can't see how short it is: to the eye, the control is as it will be.
    if (timer !== undefined || current?.isDisabled) element.setAttribute('aria-disabled', 'true');
    else element.removeAttribute('aria-disabled');
  };
  const hold = () => {
    freeAt = performance.now() + UxConstants.timeout.fast;
    clearTimeout(timer);
    timer = window.setTimeout(() => {
      timer = undefined;
      show();
    }, UxConstants.timeout.fast);
    show();
  };
  const onPress = ({ timeStamp }: Event) => {
    reviewPlaces();
    pressedAt = timeStamp || performance.now(); // iPhones and iPads give the events of keys no time
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (!event.repeat) onPress(event);
    else if (event.key === 'Enter') event.preventDefault(); // it would click again and again
  };

  element.addEventListener('pointerdown', onPress, listening);
  element.addEventListener('keydown', onKeyDown, listening);
  const stopWatching = watchPlace(element, hold);
  return {
    update(identity, isDisabled) {
      // The second half of a double tap would find it free again when the answer to the first has come quickly.
      const isNew = identity !== current?.identity || (current.isDisabled && !isDisabled);
      current = { identity, isDisabled };
      if (isNew) hold();
      else show();
    },
    accepts(click) {
      if (pressedAt === undefined && handOf(click)) return false; // it was pressed on what lay above
      const began = pressedAt ?? performance.now(); // a screen reader clicks without a press
      pressedAt = undefined;
      return began >= freeAt;
    },
    stop() {
      listening.abort();
      stopWatching();
      clearTimeout(timer);
    },
  };
}
