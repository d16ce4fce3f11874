import { Icons } from '../../common/icons/Icons';
import { Toolbar } from '../Toolbar';
import { ToolbarItem } from '../ToolbarItem';

type FocusToolbarProps = {
  groupId: string;
  /** The panel in focus. */
  slot: number;
  onBackTap: () => void;
};

/** The tool bar of the one panel that fills its group. */
export const FocusToolbar = ({ onBackTap }: FocusToolbarProps) => (
  <Toolbar
    focus
    left={[<ToolbarItem key="back" icon={Icons.clear} title={KZ._('Back')} onTap={onBackTap} />]}
  />
);
