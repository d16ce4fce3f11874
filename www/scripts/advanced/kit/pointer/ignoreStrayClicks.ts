import { handOf, isSecondTap } from '@brinmoor/presses';
import { claimPress } from './claimPress';

/** What lies over the page, and comes and goes with a click: questions, drawers and menus. */
const OVER_PAGE = 'dialog, [role=dialog], .menuLayer';

/** The innermost of them, where a pointer is in one. */
const layerAt = ({ target }: Event) => (target instanceof Element ? target.closest(OVER_PAGE) : null);

/**
 * Many people click everything twice. The second click must not act on what the first has brought up, such as the next question,
 * nor on what lay beneath a menu, such as a camera that can be turned. Within one layer, a double click stays what it is.
 */
export function ignoreStrayClicks(signal?: AbortSignal): void {
  /** The latest one. It is spent once its second half was dropped: whoever presses again means it. */
  let last: { readonly click: MouseEvent; readonly layer: Element | null; isSpent?: true } | undefined;
  const isStray = (event: MouseEvent) =>
    last !== undefined && last.layer !== layerAt(event) && isSecondTap(last.click, event);
  const onPress = (press: PointerEvent) => {
    if (last?.isSpent) last = undefined;
    if (isStray(press)) claimPress(press); // steering doesn't wait for the click
  };
  const onClick = (click: MouseEvent) => {
    if (!handOf(click)) return; // a key
    if (last && isStray(click)) {
      last.isSpent = true;
      click.stopImmediatePropagation();
      click.preventDefault();
    } else last = { click, layer: layerAt(click) };
  };

  const options = { capture: true, signal };
  addEventListener('pointerdown', onPress, options);
  addEventListener('click', onClick, options);
  addEventListener('dblclick', onClick, options);
}
