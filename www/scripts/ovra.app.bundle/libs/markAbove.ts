import type { RefCallback } from 'react';

/**
 * Has an element say on another one, above it, that it is there. Style sheets can't ask for that: some browsers that the client
 * runs in don't know `:has()`. Called once for each kind of element, since React takes every new reference for a change.
 */
export const markAbove =
  (mark: string, find: (element: HTMLElement) => Element | null | undefined): RefCallback<HTMLElement> =>
  (element) => {
    const above = element && find(element);
    above?.setAttribute(mark, '');
    return () => above?.removeAttribute(mark);
  };
