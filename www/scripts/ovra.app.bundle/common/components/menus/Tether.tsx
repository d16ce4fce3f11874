import type { Placement } from '@floating-ui/dom';
import { type ReactNode, useLayoutEffect, useState } from 'react';
import { Portal } from '../../../modals/Portal';
import type { Place } from './keepTethered';
import styles from './Tether.module.css';

type TetherProps = {
  target: Element;
  /** "bottom-start" puts the upper left corner on the target's lower left one, "bottom-end" does so at the right. */
  placement: Placement;
  isAboveDialogs?: boolean;
  children: ReactNode;
};

/** Ties a menu to the element that has opened it, and keeps it inside the window. */
export function Tether({ target, placement, isAboveDialogs = false, children }: TetherProps) {
  // In a dialog the menu belongs to the dialog, for what lies above what and for screen readers.
  const layer = target.closest('[data-layer]');
  const [menu, setMenu] = useState<HTMLElement | null>(null);
  const [place, setPlace] = useState<Place>();

  // The library that finds the place comes with the first menu, since the first screen has no room for it.
  useLayoutEffect(() => {
    if (!menu) return;
    const closing = new AbortController();
    const { signal } = closing;
    import('./keepTethered').then(
      ({ keepTethered }) => {
        if (!signal.aborted)
          signal.addEventListener('abort', keepTethered(target, menu, placement, setPlace));
      },
      () => setPlace(guessPlace(target, menu)),
    );
    return () => closing.abort();
  }, [target, menu, placement]);

  // Only now has the menu its height, and rows that must be scrolled to.
  const isPlaced = place !== undefined;
  useLayoutEffect(() => {
    const focused = document.activeElement;
    if (isPlaced && menu?.contains(focused)) focused?.scrollIntoView({ block: 'nearest' });
  }, [isPlaced, menu]);

  return (
    <Portal into={layer ?? undefined}>
      <div
        ref={setMenu}
        className={styles.tether}
        data-above-dialogs={isAboveDialogs || layer !== null || undefined}
        data-placed={isPlaced || undefined}
        data-upwards={place?.isUpwards || undefined}
        style={place && { translate: `${place.left}px ${place.top}px` }}
      >
        {children}
      </div>
    </Portal>
  );
}

/** A menu must open in a dead spot too, where a browser can't fetch the library. */
function guessPlace(target: Element, menu: HTMLElement): Place {
  const { left, bottom } = target.getBoundingClientRect();
  return {
    left: Math.max(0, Math.min(left, innerWidth - menu.offsetWidth)),
    top: Math.max(0, Math.min(bottom, innerHeight - menu.offsetHeight)),
    isUpwards: false,
  };
}
