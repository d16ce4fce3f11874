import { type RefObject, useLayoutEffect } from 'react';

/**
 * Tells the styles of a layer how much of it a soft keyboard leaves in sight, in `--visible-height`,
 * `--covered-above` and `--covered-below`, and keeps the field that is typed into in view.
 */
export function useVisibleArea(layer: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const viewport = window.visualViewport;
    const element = layer.current;
    if (!viewport || !element) return;

    const measure = () => {
      // Two fingers that zoom in also leave only a part in sight, but then nothing shall move.
      if (viewport.scale > 1) return;
      const { offsetTop, height } = viewport;
      const below = Math.max(0, element.clientHeight - offsetTop - height);
      const isCovered = offsetTop >= 1 || below >= 1; // heights are fractions on many phones
      const area = { '--visible-height': height, '--covered-above': offsetTop, '--covered-below': below };
      for (const [name, pixels] of Object.entries(area)) {
        // Most layers open without a keyboard. Any value would make the browser style their whole content again.
        if (isCovered) element.style.setProperty(name, `${pixels}px`);
        else element.style.removeProperty(name);
      }
    };
    const resize = () => {
      measure();
      const field = document.activeElement;
      if (field?.matches('input, textarea') && element.contains(field))
        field.scrollIntoView({ block: 'nearest' });
    };

    measure();
    viewport.addEventListener('resize', resize);
    viewport.addEventListener('scroll', measure);
    return () => {
      viewport.removeEventListener('resize', resize);
      viewport.removeEventListener('scroll', measure);
    };
  }, [layer]);
}
