import { type ActionMenuItemData, type ActionMenuType, ActionMenuTypes } from '../../types/ActionMenu';
import { ListMenuItem } from './ListMenuItem';
import { RotaryMenuItem } from './RotaryMenuItem';
import { RotaryMenuSelection } from './RotaryMenuSelection';

export type ActionMenuItemProps = ActionMenuItemData & {
  /** How the item is shown. The menu around it says that. */
  type?: ActionMenuType;
  /** Draws what the rotary menu shows large of its selected item. */
  displaySelection?: boolean;
};

/** An action of the corner menu, whichever way that shows it. */
export function ActionMenuItem({
  type = ActionMenuTypes.none,
  displaySelection = false,
  ...item
}: ActionMenuItemProps) {
  if (type === ActionMenuTypes.list) return <ListMenuItem {...item} />;
  if (type === ActionMenuTypes.none) return null;
  return displaySelection ? <RotaryMenuSelection {...item} /> : <RotaryMenuItem {...item} />;
}
