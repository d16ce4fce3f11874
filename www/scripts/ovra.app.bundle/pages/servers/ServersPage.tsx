/*
 * Shows the list of servers, or, on a first run, leaves the list out and moves on to the start
 * page. The move is put off from an effect, and the current page is checked again once it is due.
 */
import { useEffect } from 'react';
import ApplicationActions from '../../actions/ApplicationActions';
import { BasePage } from '../../common/components/page/BasePage';
import { runLater } from '../../libs/flux/runLater';
import { type PageType, PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import ApplicationStore from '../../stores/ApplicationStore';
import { shouldDisplayAddServerAlert } from '../../stores/container/app';
import { useContainer } from '../../stores/container/useContainer';
import ServerStore from '../../stores/ServerStore';
import { ServersPane } from './list/ServersPane';
import { SERVER_LIST_ID } from './list/serverListId';
import { ServersToolbar } from './ServersToolbar';

/**
 * The start page may replace only these two; on another page the user has already gone elsewhere.
 */
const OWN_PAGES: readonly PageType[] = [PageTypes.servers, PageTypes.serversettingspage];

/** Where users look after their recorders and web services. */
export function ServersPage() {
  const isMenu = useStores(ServerStore.isMenu);
  const isFirstRun = useContainer(shouldDisplayAddServerAlert);
  useEffect(() => {
    // The page may change between this call and its run, so `welcome` reads the current page
    // itself.
    if (isFirstRun) runLater(welcome);
  }, [isFirstRun]);

  return (
    <BasePage pageName="servers-page" header={<ServersToolbar id={SERVER_LIST_ID} isMenu={isMenu} />}>
      {!isFirstRun && <ServersPane />}
    </BasePage>
  );
}

function welcome(): void {
  // A page that was left is still drawn while the next one loads.
  const isShown = OWN_PAGES.includes(ApplicationStore.getCurrentPageInfo().pageId);
  if (isShown) ApplicationActions.changePage(PageTypes.serverStartPage);
}
