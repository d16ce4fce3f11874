import { GestureEvent } from './GestureEvent';
import { findControl } from './watchGestures';

/** Milliseconds from the first tap of a double tap to the second, at most. */
const LONGEST_GAP = 300;
/** Pixels from the first tap to the second, at most. */
const GREATEST_DISTANCE = 25;

type Tap = { control: Element | null; name: string | null; click: MouseEvent };

/**
 * Many people tap everything twice. Where the first tap brings up another page or a dialog, the second must not act on
 * what lies there now, such as "Delete" in the place of "Save". It may on what bears the same name, such as "Back", but
 * not on that of the next item, which has moved up in a list.
 * The returned function ends that.
 */
export function ignoreStrayTaps(): () => void {
  const listening = new AbortController();
  let isTouched = false;
  let last: Tap | undefined;

  const onPointerDown = ({ pointerType }: PointerEvent) => {
    isTouched = pointerType === 'touch';
  };
  const isStray = (control: Element | null, event: MouseEvent) =>
    last?.control &&
    last.control !== control &&
    (last.name !== nameOf(control) || itemOf(last.control) !== itemOf(control)) &&
    isSecondTap(last.click, event, isTouched);
  const onClick = (click: MouseEvent) => {
    if (click.detail === 0 || !(click.target instanceof Element)) return; // a key
    const control = findControl(click.target);
    if (isStray(control, click)) {
      click.stopImmediatePropagation();
      click.preventDefault();
    } else {
      last = { control, name: nameOf(control), click };
    }
  };
  /** Panels, and what lies around a menu, don't wait for the click. */
  const onGesture = (gesture: Event) => {
    if (!(gesture instanceof GestureEvent) || gesture.kind !== 'onTap') return;
    const { target, srcEvent } = gesture;
    const isByPointer = srcEvent instanceof PointerEvent && srcEvent.type === 'pointerup';
    if (isByPointer && isStray(findControl(target), srcEvent)) gesture.stopImmediatePropagation();
  };

  const options = { capture: true, signal: listening.signal };
  window.addEventListener('pointerdown', onPointerDown, options);
  window.addEventListener('click', onClick, options);
  window.addEventListener('gesture', onGesture, options);
  return () => listening.abort();
}

const nameOf = (control: Element | null) => control && (control.ariaLabel ?? control.textContent);

const itemOf = (control: Element | null) => control?.closest('li');

/** Not every phone counts taps, as browsers count the clicks of a mouse. Nobody counts how often a pointer went up. */
function isSecondTap(first: MouseEvent, second: MouseEvent, isTouched: boolean): boolean {
  const distance = Math.hypot(second.clientX - first.clientX, second.clientY - first.clientY);
  const isUncounted = isTouched || second.type === 'pointerup';
  const isQuick = isUncounted && second.timeStamp - first.timeStamp < LONGEST_GAP;
  return distance < GREATEST_DISTANCE && (second.detail > 1 || isQuick);
}
