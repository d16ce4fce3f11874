import type { ToolbarItemProps } from './ToolbarItem';

/** What the owner of a ready-made item can set. Its `onTap` is called after the item's own action. */
export type OwnedItemProps = Pick<ToolbarItemProps, 'className' | 'displayTitle' | 'onTap'>;
