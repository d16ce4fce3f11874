import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { classNames } from '../../../libs/classNames';
import { useFocusInside } from '../../../modals/useFocusInside';
import { getPageDimensions } from '../../../store/common';
import { useContainer } from '../../../store/useContainer';
import { Scrollbars } from '../Scrollbars';
import { findShift, OFFSET_ADJUSTMENT } from './findShift';
import styles from './PopUp.module.css';
import { findFirstRow, walkRows } from './walkRows';

export type PopUpProps = {
  /** The corner of the menu that lies on the place where the menu stands in the page. */
  position?: 'top-left' | 'top-right' | 'bottom-left' | 'bottom-right';
  /** Moves the menu back inside the page where it would leave it. Needs a `position`. */
  positionAutoAdjust?: boolean;
  /** The user wants to close the menu. It stays until its owner removes it. */
  onDismiss?: () => void;
  /** What a screen reader calls the menu. */
  label?: string;
  /** The rows. */
  children?: ReactNode;
  className?: string;
};

/** The box of a pop-up menu, in a layer that lies at the menu's place in the page. */
export function PopUp({
  position,
  positionAutoAdjust = false,
  onDismiss,
  label,
  children,
  className,
}: PopUpProps) {
  const box = useRef<HTMLDivElement>(null);
  const [shift, setShift] = useState({ across: 0, down: 0 });
  const measured = useContainer(getPageDimensions);
  const page = measured.height > 0 ? measured : { top: 0, left: 0, width: innerWidth, height: innerHeight };
  useFocusInside(box, findFirstRow);

  const moveIntoPage = () => {
    if (!box.current || !position || !positionAutoAdjust) return;
    const { top, bottom, left, right } = box.current.getBoundingClientRect();
    const across = findShift(left, right, page.left, page.left + page.width);
    const down = findShift(top, bottom, page.top, page.top + page.height);
    // Added to the way it has gone: a menu that grows would else jump there and back for ever.
    if (across || down) setShift({ across: shift.across + across, down: shift.down + down });
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: a turned phone has a page of another size
  useLayoutEffect(moveIntoPage, [measured]);

  const [vertical, horizontal] = (position ?? 'top-left').split('-');
  return (
    <div
      ref={box}
      role="menu"
      aria-label={label}
      tabIndex={-1}
      className={classNames(styles.popUp, className)}
      data-upwards={vertical === 'bottom' || undefined}
      style={{
        ...(vertical === 'top' ? { top: shift.down } : { bottom: -shift.down }),
        ...(horizontal === 'left' ? { left: shift.across } : { right: -shift.across }),
      }}
      onKeyDown={(event) => walkRows(event, onDismiss)}
    >
      <Scrollbars autoHeight autoHeightMax={page.height - 2 * OFFSET_ADJUSTMENT} onUpdate={moveIntoPage}>
        {children}
      </Scrollbars>
    </div>
  );
}
