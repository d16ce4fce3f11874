import { CancelButton } from '../../../header/CancelButton';
import { Toolbar } from '../../../header/Toolbar';
import { StartSearchButton } from '../search/StartSearchButton';
import { endLiveSelection } from '../search/searchFromLive';

/** The tool bar while the user chooses the cameras of a search. */
export const SearchSelectionToolbar = () => (
  <Toolbar
    left={[<CancelButton key="cancel" onTap={endLiveSelection} />]}
    title={KZ._('Camera Selection')}
    right={[<StartSearchButton key="start" />]}
  />
);
