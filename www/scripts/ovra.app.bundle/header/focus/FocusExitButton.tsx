import { Icons } from '../../common/icons/Icons';
import { ToolbarItem, type ToolbarItemProps } from '../ToolbarItem';

type FocusExitButtonProps = Pick<ToolbarItemProps, 'className' | 'displayTitle' | 'onTap'> & {
  icon?: string;
};

/** Leads back to all panels of the group. */
export const FocusExitButton = ({ icon = Icons.clear, ...others }: FocusExitButtonProps) => (
  <ToolbarItem {...others} icon={icon} title={KZ._('Back')} />
);
