import type { ReactNode } from 'react';
import { Menu } from './Menu';

export type SelectMenuProps = {
  /** In pixels. */
  width?: number;
  onRequestClose?: () => void;
  children?: ReactNode;
};

/** The options of a select field. */
export const SelectMenu = ({ width = 100, ...menu }: SelectMenuProps) => (
  <Menu {...menu} role="listbox" style={{ width }} />
);
