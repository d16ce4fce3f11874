import type { ToolbarItemProps } from './ToolbarItem';

/** What the owner of a ready-made item can set. */
export type OwnedItemProps = Pick<ToolbarItemProps, 'className' | 'displayTitle'> & {
  /** Called after the item's own action. */
  onTap?: () => void;
};
