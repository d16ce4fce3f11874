/*
 * Gathers the current alerts, words them and narrows them by the filter text. The filtered list
 * feeds the cards and the toolbar alike, so "Dismiss All" gets just what is on screen, while the
 * header sets its length against the unfiltered total.
 */
import { Page } from '../../common/components/page/Page';
import { ListHeader } from '../../common/list/ListHeader';
import { matchesText, useListState } from '../../common/list/listState';
import { useStores } from '../../libs/useStores';
import { getAlertsSettings } from '../../stores/container/settings';
import { useContainer } from '../../stores/container/useContainer';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import { describeAlert } from './describeAlert';
import { SystemAlerts } from './SystemAlerts';
import { SystemAlertsToolbar } from './SystemAlertsToolbar';

/**
 * The header and useListState must use the same id, since that is how a text typed in the header's
 * field reaches the filter here.
 */
const LIST_ID = 'system-alerts-list';

/** What the user should know about the system itself, and can do about it. */
export function SystemAlertsPage() {
  const { outOfDateWebService, whatsNew } = useContainer(getAlertsSettings);
  const { filterText } = useListState(LIST_ID);
  // The wording is done inside useStores because it reads stores too: a service's name or latest
  // version can change while its alert stays the same.
  const alerts = useStores(() =>
    SystemAlertsStore.getAlerts(outOfDateWebService, whatsNew).map((alert) => ({
      alert,
      texts: describeAlert(alert),
    })),
  );
  // Title and lines are searched together, so a filter may run from one into the other.
  const filtered = alerts.filter(({ texts }) => matchesText([texts.title, ...texts.lines], filterText));

  return (
    <Page
      pageName="systemAlerts"
      header={<SystemAlertsToolbar alerts={filtered.map(({ alert }) => alert)} />}
    >
      <ListHeader
        id={LIST_ID}
        displayed={filtered.length}
        total={alerts.length}
        texts={{
          filteredContent: KZ._('Displaying {0} of {1} alerts'),
          totalContent: KZ._('Displaying {0} alerts'),
          totalContentSingle: KZ._('Displaying 1 alert'),
        }}
      />
      <SystemAlerts alerts={filtered} />
    </Page>
  );
}
