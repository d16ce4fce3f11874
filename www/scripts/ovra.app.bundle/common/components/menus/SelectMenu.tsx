import type { ReactNode, Ref } from 'react';
import { Menu } from './Menu';

export type SelectMenuProps = {
  /** In pixels. */
  width?: number;
  onRequestClose?: () => void;
  children?: ReactNode;
  ref?: Ref<HTMLDivElement>;
};

/** The options of a select field. */
export const SelectMenu = ({ width = 100, onRequestClose, children, ref }: SelectMenuProps) => (
  <Menu ref={ref} style={{ width }} onRequestClose={onRequestClose}>
    {children}
  </Menu>
);
