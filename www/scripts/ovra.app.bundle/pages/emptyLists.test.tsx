/*
 * Checks what the list pages show when a recorder fails to send its list, and when the list from
 * the start has become outdated. Both tests run the pages against a demo recorder with the runtime
 * initializer, and without the rest of the application. The second goes through the same steps for
 * each kind of list: load half at the start, open the page, get the whole, open it again.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { addService } from '../../../../test/browser/addService';
import { calmDown } from '../../../../test/browser/connectedSite';
import { startDemo } from '../../../../test/browser/demo';
import { auth, serverDefaults } from '../../../../test/browser/operator';
import { render } from '../../../../test/browser/render';
import { urls } from '../../api-v2/head/urls';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import GroupsActions from '../actions/GroupsActions';
import { getListing } from '../actions/listings';
import ServerActions from '../actions/ServerActions';
import SoftTriggerActions from '../actions/SoftTriggerActions';
import TourActions from '../actions/TourActions';
import ViewActions from '../actions/ViewActions';
import { RuntimeInitializer } from '../monitors/startup/RuntimeInitializer';
import ServerStore from '../stores/ServerStore';
import StartupStore from '../stores/StartupStore';
import { CamerasPage } from './cameras/CamerasPage';
import { EventMonitorProfilesPage } from './eventProfiles/EventMonitorProfilesPage';
import { GroupsPage } from './groups/GroupsPage';
import { SoftTriggersPage } from './softTriggers/SoftTriggersPage';
import { ToursPage } from './tours/ToursPage';
import { ViewsPage } from './views/ViewsPage';

const { fetchViews } = ViewActions;
const { fetchTours } = TourActions;
const { fetchGroups } = GroupsActions;

test.each([
  { what: 'views', Page: ViewsPage, path: urls.getViewList },
  { what: 'tours', Page: ToursPage, path: urls.tours },
  { what: 'groups', Page: GroupsPage, path: urls.groups },
])('where the $what of a recorder can not be had, the page says so', async ({ Page, path }) => {
  const demo = await startDemo({ recorders: ['northGate'] });
  // The list fails from the very start, so the page has no earlier entries to fall back on.
  await demo.answer(path, { status: 500 });
  addService(demo.url, { serverDefaults });
  render(
    <>
      <RuntimeInitializer />
      <Page />
    </>,
  );
  await expect.element(page.getByText('Loading has failed')).toBeVisible();
});

test.each([
  { Page: ViewsPage, path: urls.getViewList, call: fetchViews, half: '3 views', whole: '6 views' },
  { Page: ToursPage, path: urls.tours, call: fetchTours, half: '1 tours', whole: '3 tours' },
  { Page: GroupsPage, path: urls.groups, call: fetchGroups, half: '1 group', whole: '2 groups' },
  {
    Page: SoftTriggersPage,
    path: urls.trigger,
    call: SoftTriggerActions.fetchSoftTriggers,
    half: '1 soft trigger',
    whole: '3 soft triggers',
  },
  {
    Page: EventMonitorProfilesPage,
    path: urls.eventMonitoring,
    call: EventMonitoringActions.fetchProfiles,
    half: '1 profile',
    whole: '3 profiles',
  },
  {
    Page: CamerasPage,
    path: urls.getCameraList,
    call: ServerActions.fetchCameras,
    half: '10 cameras',
    whole: '19 cameras',
  },
])(
  '$half that were sent at the start become $whole when their page opens, which asks for them once',
  async ({ Page, path, call, half, whole }) => {
    const demo = await startDemo({ recorders: ['depot'] });
    // Half of the entries are sent at the start, so that the two loads can be told apart by their
    // counts, such as 10 cameras and then 19.
    await demo.answer(path, { lists: 'half' });
    addService(demo.url, { auth, serverDefaults: { ...serverDefaults, useCredentials: false } });
    // No page is open yet: this load is the one that belongs to the start.
    render(<RuntimeInitializer />);
    await expect.poll(StartupStore.getCompletedServers).toHaveLength(1);
    // The function that fetches a list also serves to look up its listing, so it has to be the
    // very one that the application calls.
    const getAges = () => ServerStore.getServers().map((server) => getListing(server, call).age);
    // A list that is too fresh is not asked for again, as the end of this test shows, so it has to
    // age first. An empty list of servers would pass here at once, which is why the start is
    // waited for above.
    await expect.poll(() => getAges().every((age) => age > 1000)).toBe(true);
    await demo.release(path);
    await demo.forgetRequests();

    // The answer is held back, so that the half is still to be seen while the page asks for the
    // rest.
    await demo.hold(path);
    const first = render(<Page />);
    await expect.poll(() => demo.requests(path)).toHaveLength(1);
    await expect.element(page.getByText(`Displaying ${half}.`)).toBeVisible();
    await demo.release(path);
    await expect.element(page.getByText(`Displaying ${whole}.`)).toBeVisible();

    // The page is opened again right after the load. Its list is still fresh, so the count of
    // requests has to stay at one once things have calmed down.
    first.unmount();
    render(<Page />);
    await calmDown();
    expect(await demo.requests(path)).toHaveLength(1);
  },
);
