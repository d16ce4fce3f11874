import { digitalPtzTypes } from '../../types/PtzTypes';
import { ToolbarItem, type ToolbarItemProps } from '../ToolbarItem';

export type PtzButtonProps = Pick<ToolbarItemProps, 'active' | 'className' | 'disabled' | 'displayTitle'> & {
  /** Called with what the button showed when it was tapped, and with the kind of view that it stands for. */
  onTap?: (isActive: boolean, type: string) => void;
};

type PtzModeProps = PtzButtonProps & Pick<ToolbarItemProps, 'icon' | 'title'> & { type?: string };

/** The title says what the next tap does, so a screen reader must not call the button pressed as well. */
const NEVER_PRESSED = { 'aria-pressed': undefined };

/** Switches a way of steering on and off. */
export const PtzButton = ({
  active = false,
  type = digitalPtzTypes.normal,
  onTap,
  ...others
}: PtzModeProps) => (
  <ToolbarItem {...others} {...NEVER_PRESSED} active={active} onTap={() => onTap?.(active, type)} />
);
