import { Menu, type MenuProps } from './Menu';

type SelectMenuProps = Pick<MenuProps, 'label' | 'onRequestClose' | 'children'> & {
  /** In pixels. */
  width?: number;
};

/** The options of a select field. */
export const SelectMenu = ({ width = 100, ...menu }: SelectMenuProps) => (
  <Menu {...menu} role="listbox" style={{ width }} />
);
