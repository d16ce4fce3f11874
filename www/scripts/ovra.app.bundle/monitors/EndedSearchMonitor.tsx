import { useEffect, useState } from 'react';
import ApplicationActions from '../actions/ApplicationActions';
import { appFlux } from '../libs/appFlux';
import { getSpanAround } from '../libs/search/SearchUtils';
import { UxConstants } from '../libs/UxConstants';
import { useStores } from '../libs/useStores';
import ApplicationStore from '../stores/ApplicationStore';
import { may } from '../stores/aggregators/may';
import { findSearchPage } from '../stores/application/pages';
import SearchSelectionStore from '../stores/SearchSelectionStore';
import SearchStore from '../stores/SearchStore';
import { startSearch } from '../utils/search/startSearch';

/** The id of the message. */
const ENDED = 'endedSearch';

/**
 * Tells whoever comes back to the application that their search has ended with the pause, and lets them play on where it stood. Draws
 * nothing.
 */
export function EndedSearchMonitor() {
  const [hasEnded, setHasEnded] = useState(false);
  const user = useStores(findUser);
  useEffect(
    () =>
      appFlux.listenTo(ApplicationActions.setRunState, (isPaused) => {
        if (isPaused && SearchStore.isActive()) setHasEnded(true);
      }),
    [],
  );
  useEffect(() => {
    if (!hasEnded || user === 'busy') return;
    const forget = () => setHasEnded(false);
    if (user === 'searching') return forget();
    ApplicationActions.setSnackbar({
      id: ENDED,
      message: KZ._('The search has ended.'),
      timeout: UxConstants.timeout.slow,
      timeoutCallback: forget,
      button: { text: KZ._('Continue'), callback: playOn },
    });
    return () => ApplicationActions.deleteSnackbar(ENDED); // it has its whole time again after the next pause
  }, [hasEnded, user]);
  return null;
}

/**
 * `busy`: they have yet to see the application or to answer a question, or may search nothing of it, as before a new log-in. `searching`:
 * they have begun another search, or are where one is set up, which shows what is kept of the last.
 */
function findUser(): 'busy' | 'searching' | 'free' {
  if (ApplicationStore.isAppPaused() || ApplicationStore.getMessageDialogData()) return 'busy';
  if (findSearchPage(ApplicationStore.getState().pageHistory)) return 'searching';
  return SearchSelectionStore.getInitialSearch().items.some((item) => may('search', item)) ? 'free' : 'busy';
}

/** Whoever ends a search has the next one set up from it. */
function playOn(): void {
  const { items, start } = SearchSelectionStore.getInitialSearch();
  startSearch({ ...getSpanAround(start.instant), items, clock: start.clock });
}
