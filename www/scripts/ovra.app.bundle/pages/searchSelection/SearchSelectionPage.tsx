import { type Clock, deviceClock } from '@brinmoor/recordings';
import { useEffect, useLayoutEffect, useState } from 'react';
import SearchSelectionActions, { type SearchDate } from '../../actions/SearchSelectionActions';
import { Page } from '../../common/components/page/Page';
import { everySecond } from '../../libs/everySecond';
import { getForeignClock, USUAL_START } from '../../libs/search/SearchUtils';
import { useStores } from '../../libs/useStores';
import { followAnswers } from '../../stores/aggregators/follow';
import { getServersFor } from '../../stores/aggregators/Server';
import ClockStore from '../../stores/ClockStore';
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
  // A start that nobody has chosen moves on.
  const [, setMinute] = useState(0);
  useEffect(() => everySecond(() => setMinute(Math.floor(Date.now() / 60_000))), []);
  const { start, serverKey, foreignClock, displayTimezone } = useStores(() => {
    const items = SearchSelectionStore.getItems();
    const foreignClock = getForeignClock(items);
    const ownOffset = deviceClock.offsetAt(new Date());
    return {
      start: SearchSelectionStore.getStart(),
      serverKey: items[0]?.serverKey,
      foreignClock,
      displayTimezone:
        foreignClock !== undefined ||
        getServersFor('search').some(
          (server) => (followAnswers(server).getTimeZone() ?? ownOffset) !== ownOffset,
        ),
    };
  });
  return (
    <Page pageName="searchSelection-page" header={<SearchSelectionToolbar />} footer={<SearchButton />}>
      <div className={styles.content}>
        <PageSectionDatePicker
          displayTimezone={displayTimezone}
          start={start}
          latest={ClockStore.getLatest(serverKey)}
          foreignClock={foreignClock}
          onStartChange={(picked) => changeDate({ start: picked })}
          onClockChange={changeClock}
        />
        <SourcesSection />
      </div>
    </Page>
  );
}

/** What isn't changed stays, as the wish for the recorder's time does while there is none to go by. */
const changeDate = (change: Partial<SearchDate>) =>
  SearchSelectionActions.setSearchDate({ ...SearchSelectionStore.getSearchDate(), ...change });

/** The date and the time stay as they read. Where nobody has chosen them, they go with the clock. */
function changeClock(clock: Clock): void {
  const isChosen = typeof SearchSelectionStore.getSearchDate().start !== 'number';
  changeDate({
    ...(isChosen && { start: SearchSelectionStore.getStart().withDigitsOn(clock) }),
    useServerTime: clock.isOfRecorder,
  });
}

/** Whoever comes here first has seen something on the live page, and finds its cameras chosen, and the last hour. */
function beginWithLive(): void {
  if (!SearchSelectionStore.isUntouched()) return;
  SearchSelectionActions.setInitialSearch({ start: USUAL_START, items: suggestLiveItems() });
}
