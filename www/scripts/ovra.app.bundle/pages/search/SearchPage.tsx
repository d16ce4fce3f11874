import { useEffect } from 'react';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import SearchActions from '../../actions/SearchActions';
import { BasePage } from '../../common/components/page/BasePage';
import { PageTypes } from '../../libs/PageTypes';
import { RequestStatusTypes } from '../../libs/RequestStatusTypes';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { SearchPanelGroup } from '../../panels/SearchPanelGroup';
import ApplicationStore from '../../stores/ApplicationStore';
import { findStartPage } from '../../stores/aggregators/findStartPage';
import PanelStore from '../../stores/PanelStore';
import SearchStore from '../../stores/SearchStore';
import { permits } from '../../utils/permits';
import { leaveFocus } from '../../utils/search/leaveFocus';
import { leaveSearch } from '../../utils/search/leaveSearch';
import { SearchFaultDialog } from './SearchFaultDialog';
import styles from './SearchPage.module.css';
import { SearchControls } from './searchcontrols/SearchControls';
import { SearchFocusToolbar } from './toolbars/SearchFocusToolbar';
import { SearchToolbar } from './toolbars/SearchToolbar';

const { search } = PanelGroupTypes;

/** Plays what a search has found. It shows whatever search there is, and starts none. */
export function SearchPage() {
  const { isActive, metadata, start, end, warning, focusSlot } = useStores(() => ({
    isActive: SearchStore.isActive(),
    metadata: SearchStore.getMetadata(),
    start: SearchStore.getDisplayStart(),
    end: SearchStore.getDisplayEnd(),
    warning: SearchStore.getWarningMessage(),
    focusSlot: PanelStore.getFocusCamera(search)?.slot,
  }));
  useEffect(() => {
    refuseStrangers();
    return forgetError;
  }, []);
  useEffect(() => {
    if (warning) showWarning();
  }, [warning]);
  useEffect(() => {
    if (!isActive) leaveEnded();
  }, [isActive]);

  const header =
    focusSlot === undefined ? (
      <SearchToolbar />
    ) : (
      <SearchFocusToolbar groupId={search} slot={focusSlot} onBackTap={leaveFocus} />
    );
  return (
    <BasePage pageName="search" groupId={search} focusSlot={focusSlot} header={header} disableSwipe>
      <div className={styles.content}>
        <div className={styles.panels}>
          {start && end && (
            <SearchPanelGroup
              id={search}
              expandedPanel={focusSlot}
              metadata={metadata ?? undefined}
              range={{ start, end }}
              onTapHold={selectPanel}
            />
          )}
        </div>
        <SearchControls metadata={metadata} />
      </div>
      <SearchFaultDialog />
    </BasePage>
  );
}

function refuseStrangers(): void {
  if (!permits('search', SearchStore.getItems())) ApplicationActions.changePage(findStartPage());
}

/** React also ends the effects of a page that stays. Whoever comes back to a search that has failed has to be led on from there. */
function forgetError(): void {
  const hasLeft = ApplicationStore.getCurrentPageInfo().pageId !== PageTypes.search;
  const isOver = SearchStore.getSearchRequestState() === RequestStatusTypes.failed;
  if (hasLeft && !isOver) SearchActions.clearErrorMessage();
}

/** Whoever ends the search here leaves its page as well; another window may take its recorder away. */
function leaveEnded(): void {
  if (ApplicationStore.getCurrentPageInfo().pageId !== PageTypes.search) return;
  leaveSearch();
  ApplicationActions.setSnackbar({
    message: KZ._('The search has ended: its server is no longer in use.'),
  });
}

/** Each once: the next one follows as soon as the store has forgotten this one. */
function showWarning(): void {
  const message = SearchStore.getWarningMessage();
  if (!message) return;
  ApplicationActions.setSnackbar({ message, timeout: WARNING_TIME });
  SearchActions.clearWarningMessage();
}

/** Milliseconds: some of them are long. */
const WARNING_TIME = 5000;

function selectPanel(id: string, slot: number): void {
  if (PanelStore.getSelections(id).length === 0) PanelActions.setSelectedPanelSlot({ id, slot });
}
