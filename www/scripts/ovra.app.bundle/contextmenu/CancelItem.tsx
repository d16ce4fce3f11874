import { ContextMenuItem } from '../common/components/ContextMenuItem';
import type { ItemProps } from './ItemProps';

/** Closes the menu, and does nothing else. */
export const CancelItem = ({ onTap }: ItemProps) => (
  <ContextMenuItem content={KZ._('Cancel')} onTap={() => onTap?.()} />
);
