import { noop } from 'es-toolkit';
import { isolate } from './isolate';

/** Gives what is to have the focus when nothing else asks for it. */
type FindFirst = () => HTMLElement | undefined;

export type FocusArea = { element: HTMLElement; findFirst: FindFirst };

let findFirstOfPage: FindFirst | undefined;
let topLayer: FocusArea | undefined;
let endIsolation = noop;
/** What gets the focus once it is uncovered: what has asked for it, or has lost it to a layer. The latest comes last. */
const waiting = new Set<HTMLElement>();

/** Gives an element the focus, now or when no layer covers it any more. The returned function ends the wait. */
export function focusInTurn(element: HTMLElement): () => void {
  if (isCovered(element)) wait(element);
  else element.focus();
  return () => void waiting.delete(element);
}

/** Leads the focus to a page that has come, unless something in there has asked for it. */
export function enterPage(findFirst: FindFirst): () => void {
  findFirstOfPage = findFirst;
  placeFocus();
  return () => {
    findFirstOfPage = undefined;
  };
}

/** Leads the focus back to where it was before a part of the page came, once that goes and takes the focus along. */
export function enterPart(): () => void {
  const focused = getFocused();
  return () => {
    if (focused) wait(focused);
    queueMicrotask(placeFocus);
  };
}

/** Leaves fingers, keys and screen readers only a layer that has opened above all others, and leads the focus there. */
export function enterLayer(layer: FocusArea): void {
  const focused = getFocused();
  if (focused) wait(focused);
  setTopLayer(layer);
  placeFocus();
}

/** Goes back to the layer beneath the one that has closed, or to the page. */
export function returnTo(layer: FocusArea | undefined): void {
  setTopLayer(layer);
  // React tells no component of a focus that moves while it draws. Besides, the next layer may be about to open.
  queueMicrotask(placeFocus);
}

function setTopLayer(layer: FocusArea | undefined): void {
  endIsolation();
  topLayer = layer;
  endIsolation = layer ? isolate(layer.element) : noop;
}

function placeFocus(): void {
  const uncovered = [...waiting].filter((element) => !element.isConnected || !isCovered(element));
  for (const element of uncovered) waiting.delete(element);

  const first = topLayer ? topLayer.findFirst() : findFirstOfPage?.();
  for (const element of [...uncovered.toReversed(), first]) {
    const focused = getFocused();
    if (focused && !isCovered(focused)) return;
    element?.focus({ preventScroll: true }); // what is gone or switched off takes no focus
  }
}

function wait(element: HTMLElement): void {
  waiting.delete(element);
  waiting.add(element);
}

function getFocused(): HTMLElement | undefined {
  const { activeElement, body } = document;
  return activeElement instanceof HTMLElement && activeElement !== body ? activeElement : undefined;
}

/** What has only just been drawn beneath a layer is not inert yet. */
const isCovered = (element: Element) =>
  element.closest('[inert]') !== null || topLayer?.element.contains(element) === false;
