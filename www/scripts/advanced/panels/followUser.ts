/*
 * Finds the panel for gestures, keys and drags from one listener on the container: the handlers
 * share a lookup that goes from the event's target up to the nearest panel element and asks for
 * its item. Where either is missing, nothing is zoomed or dragged.
 */
import { publish } from '../core/bus';
import type { PanelItem } from '../core/records';
import { makeDragSource } from '../kit/drag/makeDragSource';
import { recognizeGestures } from '../kit/pointer/recognizeGestures';

/** Lets the user zoom panels, by a double tap or with Enter, and drag what one shows into another. */
export function followUser(container: HTMLElement, itemOf: (panel: number) => PanelItem | undefined): void {
  const panelAt = (target: EventTarget | null) => {
    const element = target instanceof Element && target.closest<HTMLElement>('.VideoPanel');
    if (!element) return undefined;
    const index = Number(element.dataset.panelId);
    const item = itemOf(index);
    return item && { element, index, item };
  };
  const zoom = ({ target }: Event) => {
    const panel = panelAt(target);
    if (panel) publish('zoomPanel', panel.index);
  };

  recognizeGestures(container);
  container.addEventListener('doubletap', zoom);
  container.addEventListener('keydown', (event) => {
    // Enter counts only while the panel itself has the focus, so on a button inside a panel it
    // doesn't zoom.
    if (event.key === 'Enter' && event.target === panelAt(event.target)?.element) zoom(event);
  });
  makeDragSource(container, (pressed) => {
    const panel = panelAt(pressed);
    return panel && { element: panel.element, cargo: { kind: 'panel', from: panel.index, item: panel.item } };
  });
}
