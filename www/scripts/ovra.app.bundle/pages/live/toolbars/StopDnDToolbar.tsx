/*
 * Draws the tool bar for editing panels, whose Done button switches off the same drag and drop
 * state that the Edit Panels row of the live menu switches on.
 */
import PanelActions from '../../../actions/PanelActions';
import { Icons } from '../../../common/icons/Icons';
import { MenuButton } from '../../../header/MenuButton';
import { Toolbar } from '../../../header/Toolbar';
import { ToolbarItem } from '../../../header/ToolbarItem';

/** The tool bar while the user arranges the panels. */
export const StopDnDToolbar = () => (
  <Toolbar
    left={[<MenuButton key="menu" />]}
    title={KZ._('Edit Panels')}
    right={[<StopDnDButton key="done" />]}
  />
);

/**
 * StopDnDToolbar sets no displayTitle, so it is undefined unless the tool bar adds it to the
 * element.
 */
type StopDnDButtonProps = { displayTitle?: boolean };

/** Ends the editing. */
const StopDnDButton = ({ displayTitle }: StopDnDButtonProps) => (
  <ToolbarItem
    icon={Icons.checkmark}
    title={KZ._('Done')}
    displayTitle={displayTitle}
    onTap={() => PanelActions.setEnableDnD.defer(false)}
  />
);
