/*
 * Shows an action as a button with nothing but its icon; the words are in the label, as in "Press
 * to talk: Yard".
 */
import { IconButton } from '../../common/buttons/IconButton';
import type { ActionMenuItemData } from '../../types/ActionMenu';
import { useItemHandlers } from './useItemHandlers';

/** An action as an icon on the ring. */
export function RotaryMenuItem({ icon, title, content, disabled, ...handlers }: ActionMenuItemData) {
  const { onClick, ...holdProps } = useItemHandlers(handlers);
  return (
    <IconButton
      {...holdProps}
      label={content ? `${title}: ${content}` : title}
      disabled={disabled}
      onTap={onClick}
    >
      {icon}
    </IconButton>
  );
}
