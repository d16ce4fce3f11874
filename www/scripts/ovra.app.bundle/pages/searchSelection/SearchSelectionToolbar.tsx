import { BackButton } from '../../header/BackButton';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';
import { useStores } from '../../libs/useStores';
import ApplicationStore from '../../stores/ApplicationStore';
import { keepsSearch } from '../../stores/application/pages';
import { PreviousSearchesButton } from './PreviousSearchesButton';
import { ResetButton } from './ResetButton';

/** Above a search that goes on, it leads back there, be it over the list of what was found. */
export function SearchSelectionToolbar(props: Omit<ToolbarProps, 'left' | 'right'>) {
  const isAboveSearch = useStores(() => keepsSearch(ApplicationStore.getState().pageHistory));
  return (
    <Toolbar
      title={KZ._('Search')}
      {...props}
      left={[isAboveSearch ? <BackButton key="back" /> : <MenuButton key="menu" />]}
      right={[<ResetButton key="reset" />, <PreviousSearchesButton key="previous" />]}
    />
  );
}
