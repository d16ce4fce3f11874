import type { ReactNode, SyntheticEvent } from 'react';
import { createPortal } from 'react-dom';
import { useKeptOwner } from './KeepOwner';

type PortalProps = { into?: Element; children: ReactNode };

/**
 * Draws its content at the end of another element, the page's body unless one is given. React hands the events of
 * that content to the component that holds the portal and to all around it; here they end, so that a tap in a dialog
 * is no tap on the row that has opened it.
 */
export function Portal({ into = document.body, children }: PortalProps) {
  useKeptOwner();
  return createPortal(
    <div style={{ display: 'contents' }} {...endOfEvents}>
      {children}
    </div>,
    into,
  );
}

/** Only for React: whoever listens to the whole document, as for a finger that moves, still gets the event. */
const end = (event: SyntheticEvent) => {
  event.isPropagationStopped = () => true;
};

const endOfEvents = {
  onClick: end,
  onContextMenu: end,
  onPointerDown: end,
  onPointerMove: end,
  onPointerUp: end,
  onPointerCancel: end,
  onMouseDown: end,
  onMouseUp: end,
  onTouchStart: end,
  onTouchMove: end,
  onTouchEnd: end,
  onTouchCancel: end,
  onWheel: end,
  onKeyDown: end,
  onKeyUp: end,
  onFocus: end,
  onBlur: end,
  onChange: end,
  onInput: end,
  onSubmit: end,
};
