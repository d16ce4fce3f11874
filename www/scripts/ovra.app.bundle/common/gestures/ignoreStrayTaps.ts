import { findControl } from './watchGestures';

/** Milliseconds from the first tap of a double tap to the second, at most. */
const LONGEST_GAP = 300;
/** Pixels from the first tap to the second, at most. */
const GREATEST_DISTANCE = 25;

type Tap = { control: Element | null; name: string | null; click: MouseEvent };

/**
 * Many people tap everything twice. Where the first tap brings up another page or a dialog, the second must not act on
 * what lies there now, such as "Delete" in the place of "Save". It may on what bears the same name, such as "Back".
 * The returned function ends that.
 */
export function ignoreStrayTaps(): () => void {
  const listening = new AbortController();
  let isTouched = false;
  let last: Tap | undefined;

  const onPointerDown = ({ pointerType }: PointerEvent) => {
    isTouched = pointerType === 'touch';
  };
  const onClick = (click: MouseEvent) => {
    if (click.detail === 0 || !(click.target instanceof Element)) return; // a key
    const control = findControl(click.target);
    const tap: Tap = { control, name: nameOf(control), click };
    const isStray = last?.control && last.control !== control && last.name !== tap.name;
    if (isStray && last && isSecondTap(last.click, click, isTouched)) {
      click.stopImmediatePropagation();
      click.preventDefault();
    } else {
      last = tap;
    }
  };

  const options = { capture: true, signal: listening.signal };
  window.addEventListener('pointerdown', onPointerDown, options);
  window.addEventListener('click', onClick, options);
  return () => listening.abort();
}

const nameOf = (control: Element | null) => control && (control.ariaLabel ?? control.textContent);

/** Not every phone counts taps, as browsers count the clicks of a mouse. */
function isSecondTap(first: MouseEvent, click: MouseEvent, isTouched: boolean): boolean {
  const distance = Math.hypot(click.clientX - first.clientX, click.clientY - first.clientY);
  const isQuick = isTouched && click.timeStamp - first.timeStamp < LONGEST_GAP;
  return distance < GREATEST_DISTANCE && (click.detail > 1 || isQuick);
}
