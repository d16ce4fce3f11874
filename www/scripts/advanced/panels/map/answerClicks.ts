import { handOf, isSecondTap } from '@brinmoor/presses';
import { Trigger } from '../../../api-v2/events/Trigger';
import { Camera } from '../../../api-v2/video/Camera';
import { publish } from '../../core/bus';
import { markedBy } from '../../items/markers';

/**
 * Tells of clicks on soft triggers and links, where a double-click is one. Whatever the panel opens by a double-click, it
 * opens also for the Enter key and for a screen reader, whose clicks have no pointer.
 */
export function answerClicks(area: HTMLElement, signal: AbortSignal): void {
  let last: { readonly on: Element; readonly click: PointerEvent } | undefined;
  const isRepeated = (click: PointerEvent, element: Element) => {
    const isSecond = last?.on === element && isSecondTap(last.click, click);
    last = { on: element, click };
    return isSecond;
  };
  const onClick = (event: PointerEvent) => {
    const element = event.target instanceof Element && event.target.closest<HTMLElement>('.mapItem');
    const item = element && markedBy(element);
    if (!item || isRepeated(event, element)) return;
    if (!(item instanceof Camera)) publish('mapTriggerNodeChecked', element);
    if (!handOf(event) && !(item instanceof Trigger)) {
      element.dispatchEvent(new PointerEvent('doubletap', { bubbles: true, cancelable: true }));
    }
  };
  // A key that is held down would click again and again.
  const onKeyDown = (event: KeyboardEvent) => event.repeat && event.key === 'Enter' && event.preventDefault();
  area.addEventListener('click', onClick, { signal });
  area.addEventListener('keydown', onKeyDown, { signal });
}
