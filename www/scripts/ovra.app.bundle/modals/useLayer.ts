import { type RefObject, useEffectEvent, useLayoutEffect } from 'react';
import { type LayerLevel, openLayer } from './openLayers';

type LayerOptions = {
  /** For a layer that stays drawn while it is closed. */
  isOpen?: boolean;
  level?: LayerLevel;
  /** Called for the back button and for Escape. */
  onRequestClose?: () => void;
  /** What has the focus at first, where that is not the element itself. A field's `autoFocus` goes before it. */
  findFirst?: (element: HTMLElement) => HTMLElement | null | undefined;
};

/**
 * Makes an element a layer above the page. While it is the topmost, it has the focus, and all else is inert; when it
 * closes, the focus goes back to where it was. What lies around the element, such as a veil, still takes taps.
 */
export function useLayer(
  ref: RefObject<HTMLElement | null>,
  { isOpen = true, level = 'dialog', onRequestClose, findFirst }: LayerOptions,
): void {
  const requestClose = useEffectEvent(() => onRequestClose?.());
  const find = useEffectEvent((element: HTMLElement) => findFirst?.(element) ?? element);
  useLayoutEffect(() => {
    const element = ref.current;
    if (!isOpen || !element) return;
    return openLayer({ element, level, findFirst: () => find(element), requestClose: () => requestClose() });
  }, [ref, isOpen, level]);
}
