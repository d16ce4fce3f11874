/*
 * Shows soft triggers in a list that follows the chosen selection, sort and filter text. Selection
 * and sort give the triggers, the filter thins them out, useSteadyPlaces holds switched ones where
 * they stood, and the outcome is turned into rows. The total in the header and in the empty notice
 * is the count before filtering.
 */
import { useEffect, useMemo } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import SoftTriggerActions from '../../actions/SoftTriggerActions';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { ListHeader } from '../../common/list/ListHeader';
import { useListState } from '../../common/list/listState';
import { NoItems } from '../../common/list/NoItems';
import { isSame, useStores } from '../../libs/useStores';
import { getTriggerKey } from '../../types/StoreUtils';
import { showLists } from '../../utils/showLists';
import { mayNameState, SoftTriggerListItem } from './SoftTriggerListItem';
import { StatesPoll } from './StatesPoll';
import { getMenuSelections, getTriggers } from './softTriggerSelections';
import { useSteadyPlaces } from './useSteadyPlaces';

type TriggerRow = ListEntry<{ source: KZWEB2.Trigger }>;

/** The soft triggers of all recorders. */
export function SoftTriggersList({ id }: { id: string }) {
  const { filterText, sort, selection } = useListState(id);
  useEffect(() => showLists([SoftTriggerActions.fetchSoftTriggers]), []);
  const triggers = useStores(() => getTriggers(id, sort), isSame);
  const selections = useStores(getMenuSelections);
  // Worked out once for each render and passed to containsText, whose default would work it out
  // again for every trigger. It also decides whether the states are polled.
  const withState = mayNameState(filterText);
  const filtered = useStores(
    () =>
      filterText
        ? triggers.filter((softTrigger) =>
            SoftTriggerListItem.containsText({ softTrigger }, filterText, withState),
          )
        : triggers,
    isSame,
  );
  // Any change to the joined text drops the kept places. The null character keeps the parts apart:
  // without it "ab" and "c" would read like "a" and "bc".
  const shown = useSteadyPlaces([selection, sort, filterText].join('\0'), filtered);
  const rows = useMemo(() => shown.map(toRow), [shown]);

  const header = (
    <ListHeader
      id={id}
      displayed={shown.length}
      total={triggers.length}
      texts={{
        filteredContent: KZ._('Displaying {0} of {1} soft triggers.'),
        totalContent: KZ._('Displaying {0} soft triggers.'),
        totalContentSingle: KZ._('Displaying {0} soft trigger.'),
      }}
      selections={selections}
    />
  );
  const noItems = (
    <NoItems
      call={SoftTriggerActions.fetchSoftTriggers}
      total={triggers.length}
      header={KZ.N_('No Available Soft Triggerss')}
      body={KZ.N_('There are no soft triggers available for the current selection.')}
    />
  );
  // The poll gets the triggers from before the filter, since one that is filtered out now may
  // match once its state changes.
  return (
    <>
      {withState && <StatesPoll triggers={triggers} />}
      <List id={id} header={header} items={rows} noItems={noItems} />
    </>
  );
}

const toRow = (source: KZWEB2.Trigger): TriggerRow => ({
  key: `softtrigger-${getTriggerKey(source)}`,
  content: drawTrigger,
  source,
});

/**
 * Declared once outside the component, so every row shares the same function and takes its trigger
 * from the entry.
 */
const drawTrigger: TriggerRow['content'] = ({ source }) => <SoftTriggerListItem softTrigger={source} />;
