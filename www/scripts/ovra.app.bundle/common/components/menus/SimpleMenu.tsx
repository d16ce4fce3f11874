import type { ReactNode } from 'react';
import { Modal } from '../../../modals/Modal';
import { usePageDimensions } from '../../../modals/usePageDimensions';
import type { MenuPosition } from './adjustOffsets';
import { PopUp } from './PopUp';

export type SimpleMenuProps = {
  position?: MenuPosition;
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

/** A menu that pops up where it stands in the page, above everything else. */
export function SimpleMenu(props: SimpleMenuProps) {
  const pageDimensions = usePageDimensions();
  return (
    <Modal anchor>
      {/* On a turned phone it finds its place anew. */}
      <PopUp key={Object.values(pageDimensions).join()} {...props} pageDimensions={pageDimensions} />
    </Modal>
  );
}
