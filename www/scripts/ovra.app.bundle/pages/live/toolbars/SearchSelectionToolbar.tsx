import { Toolbar } from '../../../header/Toolbar';

/** The tool bar while the user chooses the cameras of a search. */
export const SearchSelectionToolbar = () => <Toolbar title={KZ._('Camera Selection')} />;
