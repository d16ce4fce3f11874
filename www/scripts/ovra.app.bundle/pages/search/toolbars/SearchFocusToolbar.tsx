import { Toolbar } from '../../../header/Toolbar';

export type SearchFocusToolbarProps = { groupId: string; slot: number; onBackTap: () => void };

/** The tool bar of a search for the panel in focus. */
export const SearchFocusToolbar = (_props: SearchFocusToolbarProps) => <Toolbar left={[]} />;
