import { BackButton } from '../../header/BackButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';
import { PreviousSearchClearButton } from './PreviousSearchClearButton';

export const PreviousSearchesToolbar = (props: ToolbarProps) => (
  <Toolbar
    title={KZ._('Previous Searches')}
    left={[<BackButton key="back" />]}
    right={[<PreviousSearchClearButton key="clear" />]}
    {...props}
  />
);
