import { handOf, isSecondTap } from '@brinmoor/presses';
import { GestureEvent } from './GestureEvent';
import { findControl } from './watchGestures';

/** All as it was then: what was tapped may have gone since, or do something else. */
type Tap = { control: Element | null; offer: string; item: Element | null | undefined; click: MouseEvent };
type Press = { control: Element | null; offer: string; isHoldable: boolean; down: PointerEvent };

/**
 * Many people tap everything twice. The second tap must not act on what the first has brought up, such as "Delete" in the
 * place of "Save", nor take back what the first has done to a switch. It may on what offers the same, but not on that of the
 * next item, which has moved up in a list, nor on another page, where "Back" may throw away what the user has made there.
 *
 * And the click of a finger goes to whatever lies where it is lifted, also where that has come up beneath it meanwhile.
 * The returned function ends that.
 */
export function ignoreStrayTaps(): () => void {
  const listening = new AbortController();
  let last: Tap | undefined;
  let pressed: Press | undefined;

  const isStray = (control: Element | null, event: MouseEvent) =>
    last?.control &&
    (last.offer !== offerOf(control) || last.item !== itemOf(control)) &&
    isSecondTap(last.click, event);
  const onPress = (down: PointerEvent) => {
    const control = down.target instanceof Element ? findControl(down.target) : null;
    const isHoldable = control?.matches('[data-holdable]') === true;
    // What acts while it is held doesn't wait for the click. Pressed quickly again and again, it is meant each time.
    if (isHoldable && pressed?.isHoldable === false && isSecondTap(pressed.down, down)) down.preventDefault();
    pressed = { control, offer: offerOf(control), isHoldable, down };
  };
  /** What was only drawn anew is meant all the same. */
  const hasComeUp = (control: Element | null) =>
    pressed?.control?.isConnected === false && pressed.offer !== offerOf(control);
  const onClick = (click: MouseEvent) => {
    if (!handOf(click) || !(click.target instanceof Element)) return; // a key
    const control = findControl(click.target);
    if (isStray(control, click) || hasComeUp(control)) {
      click.stopImmediatePropagation();
      click.preventDefault();
      if (last?.control === control) last = undefined; // a third tap is meant: somebody switches back in a hurry
    } else {
      last = { control, offer: offerOf(control), item: itemOf(control), click };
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
  window.addEventListener('pointerdown', onPress, options);
  window.addEventListener('click', onClick, options);
  window.addEventListener('gesture', onGesture, options);
  return () => listening.abort();
}

/** By which a control shows what a tap has switched, or chosen. */
const STATES = ['aria-checked', 'aria-pressed', 'aria-expanded', 'aria-current'];

/** What a tap would do, as far as that can be told from outside. */
const offerOf = (control: Element | null) =>
  control
    ? [
        control.getAttribute('aria-label') ?? control.textContent,
        ...STATES.map((state) => control.getAttribute(state)),
      ].join()
    : '';

const itemOf = (control: Element | null) => control?.closest('li, [data-page]');
