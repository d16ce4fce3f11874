import { type RefObject, useEffect } from 'react';
import { focusInTurn } from './focus';

/** Gives an element the focus whenever it becomes wanted there. Beneath a layer it waits for its turn. */
export function useAutoFocus(ref: RefObject<HTMLElement | null>, isWanted: boolean): void {
  // Not a layout effect: a layer that comes with the element must have noted first where the focus was.
  useEffect(() => (isWanted && ref.current ? focusInTurn(ref.current) : undefined), [ref, isWanted]);
}
