import { autoUpdate, flip, type Placement, shift, size, useFloating } from '@floating-ui/react';
import { type ReactNode, useLayoutEffect } from 'react';
import { Portal } from '../../../modals/Portal';
import styles from './Tether.module.css';

type TetherProps = {
  target: Element;
  /** "bottom-start" puts the upper left corner on the target's lower left one, "bottom-end" does so at the right. */
  placement: Placement;
  isAboveDialogs?: boolean;
  children: ReactNode;
};

/** Pixels between a menu and the edge of the window. */
const MARGIN = 8;

/** Pixels: a menu that has less room beside its target covers it rather than show a single row. */
const LEAST_HEIGHT = 160;

/** Ties a menu to the element that has opened it, and keeps it inside the window. */
export function Tether({ target, placement, isAboveDialogs = false, children }: TetherProps) {
  // In a dialog the menu belongs to the dialog, for what lies above what and for screen readers.
  const layer = target.closest('[data-layer]');
  const {
    refs,
    floatingStyles,
    isPositioned,
    placement: foundPlacement,
  } = useFloating({
    placement,
    strategy: 'fixed',
    elements: { reference: target },
    whileElementsMounted: autoUpdate,
    middleware: [
      flip({ padding: MARGIN }),
      size({
        padding: MARGIN,
        apply({ availableHeight, elements }) {
          elements.floating.style.maxHeight = `${Math.max(availableHeight, LEAST_HEIGHT)}px`;
        },
      }),
      shift({ padding: MARGIN, crossAxis: true }),
    ],
  });
  // Only now has the menu its height, and rows that must be scrolled to.
  useLayoutEffect(() => {
    const focused = document.activeElement;
    if (isPositioned && refs.floating.current?.contains(focused))
      focused?.scrollIntoView({ block: 'nearest' });
  }, [isPositioned, refs]);

  return (
    <Portal into={layer ?? undefined}>
      <div
        ref={refs.setFloating}
        className={styles.tether}
        data-above-dialogs={isAboveDialogs || layer !== null || undefined}
        data-upwards={foundPlacement.startsWith('top') || undefined}
        style={floatingStyles}
      >
        {children}
      </div>
    </Portal>
  );
}
