import { partition } from 'es-toolkit';
import { useCallback, useMemo } from 'react';
import { Page } from '../../common/components/page/Page';
import { useExpandWhileFiltering, useListState } from '../../common/list/listState';
import { removeAnnoyingLinks } from '../../libs/PushNotifyUtils';
import type { EventMonitorSubscription } from '../../libs/push/EventMonitorSubscription';
import { useStores } from '../../libs/useStores';
import { stateContainer } from '../../stores/container';
import { expandListItems } from '../../stores/container/list';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import { findLinkOffer } from '../../stores/pushNotifications/listLinkOffers';
import { getProfileRowKey, PushNotifyProfilesList } from './PushNotifyProfilesList';
import { PushNotifyProfilesToolbar } from './PushNotifyProfilesToolbar';
import { type DescribedProfile, getProfiles, profileContainsText } from './profileRows';
import { SelectionBar } from './SelectionBar';
import { UpdateWebservicesDialog } from './UpdateWebservicesDialog';
import { useWorkingSelection } from './useWorkingSelection';

const LIST_ID = 'push-notify-profiles-page';

/** Lets the user choose the links of event-monitoring profiles that this phone is notified of. */
export function PushNotifyProfilesPage() {
  const selection = useWorkingSelection(PushNotificationsStore.getEventMonitorSubscriptions);
  const { ticked, tick, untick } = selection;
  const { filterText, sort, selection: choice } = useListState(LIST_ID);
  const profiles = useStores(() => getProfiles(choice, ticked, sort));
  const shown = filterText
    ? profiles.filter((profile) => profileContainsText(profile, filterText))
    : profiles;
  useExpandWhileFiltering(
    LIST_ID,
    useMemo(() => profiles.map(getProfileRowKey), [profiles]),
  );

  const handleEventTap = useCallback(
    (guid: string, isTicked: boolean) => (isTicked ? untick([guid]) : tick(subscribeTo([guid]))),
    [tick, untick],
  );
  const handleProfileTap = useCallback(
    (profile: DescribedProfile, isTicked: boolean) => {
      const { name, links } = profile;
      if (isTicked) return untick(links.map(({ guid }) => guid));
      const worthwhile = removeAnnoyingLinks(EventMonitoringStore.getProfile(name)?.events ?? []);
      const enabled = links.filter(({ isDisabled }) => !isDisabled).map(({ guid }) => guid);
      const [chosen, leftOut] = partition(enabled, (guid) => worthwhile.some((link) => link.guid === guid));
      tick(subscribeTo(chosen));
      // Whoever counts on one of those is to see that its box is empty.
      if (leftOut.length > 0) {
        stateContainer.dispatch(expandListItems(LIST_ID, [getProfileRowKey(profile)]));
      }
    },
    [tick, untick],
  );

  return (
    <Page
      pageName={LIST_ID}
      header={<PushNotifyProfilesToolbar id={LIST_ID} />}
      footer={
        <SelectionBar
          selection={selection}
          shown={shown.flatMap(({ links }) => links.map(({ guid }) => guid))}
        />
      }
    >
      <UpdateWebservicesDialog isDue={profiles.some(({ hasUnreachable }) => hasUnreachable)} />
      <PushNotifyProfilesList
        id={LIST_ID}
        profiles={shown}
        total={profiles.length}
        ticked={ticked}
        onProfileTap={handleProfileTap}
        onEventTap={handleEventTap}
      />
    </Page>
  );
}

const subscribeTo = (guids: readonly string[]): readonly EventMonitorSubscription[] =>
  guids.flatMap((guid) => {
    const link = EventMonitoringStore.getLink(guid);
    return (link && findLinkOffer(link)) ?? [];
  });
