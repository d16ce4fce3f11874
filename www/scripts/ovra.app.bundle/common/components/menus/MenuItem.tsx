import type { MouseEvent, ReactNode } from 'react';
import { Row } from '../Row';

type MenuItemProps = {
  onTap?: (event: MouseEvent) => void;
  showHover?: boolean;
  className?: string;
  children?: ReactNode;
};

/** A row of a menu that is tied to the element which opens it. The menu asks to be closed after a tap. */
export const MenuItem = ({ onTap, ...row }: MenuItemProps) => (
  <Row {...row} role="menuitem" isButton onClick={onTap} />
);
