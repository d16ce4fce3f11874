import type { AriaAttributes, MouseEvent, ReactNode, Ref } from 'react';
import { Row } from '../Row';

type MenuItemProps = AriaAttributes & {
  onTap?: (event: MouseEvent) => void;
  disabled?: boolean;
  showHover?: boolean;
  className?: string;
  children?: ReactNode;
  ref?: Ref<HTMLButtonElement>;
};

/** A row of a menu that is tied to the element which opens it. The menu asks to be closed after a tap. */
export const MenuItem = ({ onTap, ...row }: MenuItemProps) => (
  <Row {...row} role="menuitem" isButton onClick={onTap} />
);
