import { type RefObject, useLayoutEffect } from 'react';
import { isTextField, moveAfterTap } from '../common/inputs/softKeyboard';

/**
 * Tells the styles of a layer how much of it a soft keyboard leaves in sight while somebody types in there, in
 * `--visible-height`, `--covered-above` and `--covered-below`, and keeps the field that is typed into in view.
 */
export function useVisibleArea(layer: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const viewport = window.visualViewport;
    const element = layer.current;
    if (!viewport || !element) return;

    /** Without one, the keyboard is another layer's or, on an iPad, that of the application beside this one. */
    const findField = () => {
      const { activeElement } = document;
      return isTextField(activeElement) && element.contains(activeElement) ? activeElement : undefined;
    };
    const measure = () => {
      // Two fingers that zoom in also leave only a part in sight, but then nothing shall move.
      if (viewport.scale > 1) return;
      const { offsetTop, height } = viewport;
      const below = Math.max(0, element.clientHeight - offsetTop - height);
      const isCovered = findField() && (offsetTop >= 1 || below >= 1); // heights are fractions on many phones
      const area = { '--visible-height': height, '--covered-above': offsetTop, '--covered-below': below };
      for (const [name, pixels] of Object.entries(area)) {
        // Most layers open without a keyboard. Any value would make the browser style their whole content again.
        if (isCovered) element.style.setProperty(name, `${pixels}px`);
        else element.style.removeProperty(name);
      }
    };
    const showField = () => {
      measure();
      findField()?.scrollIntoView({ block: 'nearest' });
    };
    const leaveField = ({ relatedTarget }: FocusEvent) => {
      // From field to field, the room stays: its content would lose its place.
      if (!(relatedTarget instanceof Node && element.contains(relatedTarget))) moveAfterTap(measure);
    };

    const listening = new AbortController();
    measure();
    viewport.addEventListener('resize', () => moveAfterTap(showField), listening);
    viewport.addEventListener('scroll', () => moveAfterTap(measure), listening);
    element.addEventListener('focusin', () => moveAfterTap(showField), listening);
    element.addEventListener('focusout', leaveField, listening);
    return () => listening.abort();
  }, [layer]);
}
