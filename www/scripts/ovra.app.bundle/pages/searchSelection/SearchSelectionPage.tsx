import { useLayoutEffect } from 'react';
import SearchSelectionActions, { type SearchDate } from '../../actions/SearchSelectionActions';
import { Page } from '../../common/components/page/Page';
import { getClientTimezoneOffset } from '../../libs/GeneralUtils';
import { anHourAgo, getForeignGmtOffset } from '../../libs/search/SearchUtils';
import { useStores } from '../../libs/useStores';
import { getServersFor } from '../../stores/aggregators/Server';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import { suggestLiveItems } from '../live/search/searchFromLive';
import { PageSectionDatePicker } from './PageSectionDatePicker';
import { SearchButton } from './SearchButton';
import styles from './SearchSelectionPage.module.css';
import { SearchSelectionToolbar } from './SearchSelectionToolbar';
import { SourcesSection } from './SourcesSection';

/** Where the user says what is to be searched, and from when on. */
export function SearchSelectionPage() {
  // After whatever dispatch has led here, yet before the page is seen.
  useLayoutEffect(() => queueMicrotask(beginWithLive), []);
  const { start, isServerTime, foreignOffset, displayTimezone } = useStores(() => {
    const foreignOffset = getForeignGmtOffset(SearchSelectionStore.getItems());
    const clientOffset = getClientTimezoneOffset();
    return {
      start: SearchSelectionStore.getSearchDate().start,
      isServerTime: SearchSelectionStore.getGmtOffset() !== undefined,
      foreignOffset,
      displayTimezone:
        foreignOffset !== undefined ||
        getServersFor('search').some(({ gmtOffset }) => gmtOffset !== clientOffset),
    };
  });
  return (
    <Page pageName="searchSelection-page" header={<SearchSelectionToolbar />} footer={<SearchButton />}>
      <div className={styles.content}>
        <PageSectionDatePicker
          displayTimezone={displayTimezone}
          start={start}
          timezoneOffset={foreignOffset}
          timezoneOffsetApplied={isServerTime}
          onStartChange={(picked) => changeDate({ start: picked })}
          onTimezoneChange={(useServerTime) => changeDate({ useServerTime })}
        />
        <SourcesSection />
      </div>
    </Page>
  );
}

/** What isn't changed stays, as the wish for the recorder's time does while there is none to go by. */
const changeDate = (change: Partial<SearchDate>) =>
  SearchSelectionActions.setSearchDate({ ...SearchSelectionStore.getSearchDate(), ...change });

/** Whoever comes here first has seen something on the live page, and finds its cameras chosen, and the last hour. */
function beginWithLive(): void {
  if (!SearchSelectionStore.isUntouched()) return;
  SearchSelectionActions.setInitialSearch({ start: anHourAgo(), items: suggestLiveItems() });
}
