import { MenuButton } from '../../header/MenuButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';
import { PreviousSearchesButton } from './PreviousSearchesButton';
import { ResetButton } from './ResetButton';

export const SearchSelectionToolbar = (props: Omit<ToolbarProps, 'left' | 'right'>) => (
  <Toolbar
    title={KZ._('Search')}
    {...props}
    left={[<MenuButton key="menu" />]}
    right={[<ResetButton key="reset" />, <PreviousSearchesButton key="previous" />]}
  />
);
