/*
 * Draws a pop-up menu in two passes: first without offsets, then, before the browser paints, where
 * a measurement of the box puts it. Later updates of the scroll area measure again. A tap or press
 * on the pane, a close request from the layer and the keys that walkRows handles all end in
 * onDismiss; the owner is the one who removes the menu.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { classNames } from '../../../libs/classNames';
import { useLayer } from '../../../modals/useLayer';
import type { PageDimensions } from '../../../modals/usePageDimensions';
import { GlassPane } from '../../gestures/GlassPane';
import { Scrollbars } from '../Scrollbars';
import { adjustOffsets, type MenuOffsets, OFFSET_ADJUSTMENT } from './adjustOffsets';
import styles from './PopUp.module.css';
import panelStyles from './panel.module.css';
import type { SimpleMenuProps } from './SimpleMenu';
import { findFirstRow, walkRows } from './walkRows';

type PopUpProps = SimpleMenuProps & { pageDimensions: PageDimensions };

/** The box of a pop-up menu and the pane beneath it, in a layer that lies at the menu's place in the page. */
export function PopUp({
  position,
  positionAutoAdjust = false,
  onDismiss,
  label,
  children,
  className,
  pageDimensions,
}: PopUpProps) {
  const layer = useRef<HTMLDivElement>(null);
  const box = useRef<HTMLDivElement>(null);
  // Undefined until the box has been measured, which isPlaced relies on.
  const [offsets, setOffsets] = useState<MenuOffsets>();
  const dismiss = () => onDismiss?.();
  // Where no row is found the box stands in, which its tabIndex of -1 allows to be focused.
  useLayer(layer, { onRequestClose: dismiss, findFirst: (menu) => findFirstRow(menu) ?? box.current });

  const moveIntoPage = () => {
    if (!box.current) return;
    // The box is measured with its present offsets applied, so these are handed over along with
    // its place. Without a position or the adjustment, an empty object still marks the menu as
    // placed, with offsets of 0.
    const isFree = position && positionAutoAdjust;
    const place = box.current.getBoundingClientRect();
    setOffsets(isFree ? adjustOffsets(offsets ?? {}, position, place, pageDimensions) : {});
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: once before it is first seen; the scroll area tells of every later change
  useLayoutEffect(moveIntoPage, []);

  // A long menu opens at the row that is chosen, which has the focus.
  const isPlaced = offsets !== undefined;
  // Depends on isPlaced alone, so a later measurement doesn't pull a list that the user has
  // scrolled back to the focused row.
  useLayoutEffect(() => {
    const focused = document.activeElement;
    if (isPlaced && box.current?.contains(focused)) focused?.scrollIntoView({ block: 'nearest' });
  }, [isPlaced]);

  // For example, "bottom-right" sets only the styles bottom and right, and the other two offsets
  // go unused.
  const [vertical, horizontal] = (position ?? 'top-left').split('-');
  const { offsetTop = 0, offsetLeft = 0, offsetRight = 0, offsetBottom = 0 } = offsets ?? {};
  return (
    <div ref={layer}>
      <GlassPane onTap={dismiss} onPress={dismiss} />
      <div
        ref={box}
        role="menu"
        aria-label={label}
        tabIndex={-1}
        className={classNames(panelStyles.panel, styles.popUp, className)}
        data-upwards={vertical === 'bottom' || undefined}
        style={{
          ...(vertical === 'top' ? { top: offsetTop } : { bottom: offsetBottom }),
          ...(horizontal === 'left' ? { left: offsetLeft } : { right: offsetRight }),
        }}
        onKeyDown={(event) => walkRows(event, onDismiss)}
      >
        <Scrollbars
          autoHeight
          autoHeightMax={pageDimensions.height - 2 * OFFSET_ADJUSTMENT}
          onUpdate={moveIntoPage}
        >
          {children}
        </Scrollbars>
      </div>
    </div>
  );
}
