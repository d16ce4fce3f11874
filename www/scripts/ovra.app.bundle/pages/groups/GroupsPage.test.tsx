/*
 * Drives the groups page in a real browser against a demo recorder: filtering, showing a group
 * live and switching a soft trigger. Before each test the stored state is reset, then `openPage`
 * connects the site and waits for the groups. The tests act by role and accessible name, and read
 * the outcome from aria attributes and from the stores.
 */
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { triggerIds } from '../../../../../demo/site/depot/audioAndTriggers';
import { connectSite, nextTurn } from '../../../../../test/browser/connectedSite';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import { urls } from '../../../api-v2/head/urls';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import { PageTypes } from '../../libs/PageTypes';
import { LayoutTypes } from '../../libs/video/LayoutTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { stateContainer } from '../../stores/container';
import { getExpandedListItems } from '../../stores/container/list';
import PanelStore from '../../stores/PanelStore';
import ServerStore from '../../stores/ServerStore';
import SoftTriggerStore from '../../stores/SoftTriggerStore';
import { resetAllData } from '../../utils/storage/container';
import { GroupsPage } from './GroupsPage';

const { live } = PanelGroupTypes;

beforeEach(() => {
  ApplicationActions.resetAllData();
  // This state outlives a rendered page. A filter text left by one test would change the count
  // that `openPage` waits for in the next.
  stateContainer.dispatch(resetAllData()); // the filter text and the open groups
});

async function openPage() {
  const site = await connectSite({ recorders: ['depot'], longSessionIds: true }, { useCredentials: false });
  await page.viewport(390, 1200);
  const { container } = render(<GroupsPage />);
  // Fixed to all four edges, the container gets the full 390 by 1200 pixels for its rows, whatever
  // its content.
  container.style.cssText = 'position: fixed; inset: 0';
  // Waiting for the count makes sure that the groups have arrived before a test acts on them.
  await see('Displaying 2 groups.');
  return site;
}

const see = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible();
/**
 * The name has to match exactly, otherwise looking for Office would also find Office Corridor.
 */
const find = (name: string) => page.getByRole('button', { name, exact: true });
const type = (text: string) => userEvent.fill(page.getByLabelText('Filter', { exact: true }), text);
const getLiveCameras = () => PanelStore.getCamerasArray(live).map(({ name }) => name);

// The texts are typed in another case than the names have, so these cases also need a filter that
// ignores case.
test.each([
  { typed: 'PARKING', finds: 'what describes it', name: 'Outside' },
  { typed: 'SERVER room', finds: 'one of its cameras', name: 'Office' },
  { typed: 'yard lights', finds: 'one of its soft triggers', name: 'Outside' },
])('the filter finds a group by $finds, and opens it whole', async ({ typed, name }) => {
  await openPage();
  await type(typed);
  await see('Displaying 1 of 2 groups.');
  await expect.element(find(name)).toHaveAttribute('aria-expanded', 'true');
  // Only one group is left, so all rows belong to it. Expecting its full number of rows shows that
  // the filter doesn't hide the items that lack the text.
  const count = name === 'Outside' ? 9 : 5;
  await expect.poll(() => document.querySelectorAll('[data-row-name]')).toHaveLength(count);
  // What is stored names no session.
  const expanded = getExpandedListItems(stateContainer.getState(), 'groups-page-list');
  // Both groups have an entry, also the one that the filter hides. The keys are made from the path
  // of the group, so they stay the same when a new session begins.
  expect(Object.keys(expanded).sort()).toEqual(['group-/Office', 'group-/Outside']);
});

test('a group is shown live in the order of the list, and its rows say so, also while an event has the live page', async () => {
  await openPage();
  await find('Sort').click();
  await find('View in Live').first().click(); // of the office
  // The names in ascending order, as the list shows them after the tap on the sort button.
  expect(getLiveCameras()).toEqual(['Office Corridor', 'Reception', 'Server Room']);
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.live);

  await find('Office').click();
  await expect.element(find('Server Room')).toHaveAttribute('aria-current', 'true');
  await find('Outside').click();
  await expect.element(find('Side Gate')).toHaveAttribute('aria-disabled', 'true');
  // Main Gate belongs to the other group, so it isn't live until its own row is tapped.
  await expect.element(find('Main Gate')).not.toHaveAttribute('aria-current');
  await find('Main Gate').click();
  expect(getLiveCameras()).toContain('Main Gate');
  await expect.element(find('Main Gate')).toHaveAttribute('aria-current', 'true');

  const event = new KZWEB2.EventMonitorLinkEvent(new KZWEB2.EventMonitorLink());
  // The event takes over the live page with no cameras at all. The row must still be marked,
  // because it goes by the user's own live view and not by what is on the page at the moment.
  EventMonitoringActions.showEvent({ event, panels: { layout: LayoutTypes[0], cameras: [] } });
  // Gives the page time to render the change; without it, the next line could pass on the old
  // state.
  await nextTurn();
  await expect.element(find('Main Gate')).toHaveAttribute('aria-current', 'true');
});

test('a soft trigger is shown as on only while its recorder reports that, which is asked while it is on the screen', async () => {
  const { demo } = await openPage();
  // The default is evaluated only if there is no server, and then fails the test at once; it also
  // spares the lines below a check for undefined.
  const [depot = expect.fail()] = ServerStore.getServers();
  // Switched at the recorder and not on the page, so the row can only know of it from what the
  // recorder reports.
  await demo.setTrigger(depot.id, triggerIds.yardLights, true);
  await find('Outside').click();
  await expect.element(find('Yard Lights')).toHaveAttribute('aria-pressed', 'true');
  // The request to switch is cut off, so the page can't tell whether it took effect. The row then
  // says that the state is unknown and no longer counts as on, although on was the last state
  // reported.
  await demo.answer({ path: urls.trigger, method: 'POST' }, { fault: 'cut' });
  await find('Yard Lights').click();
  await expect.element(find('Yard Lights')).toHaveAccessibleDescription(/Unknown$/);
  await expect.element(find('Yard Lights')).toHaveAttribute('aria-pressed', 'false');

  await find('Outside').click();
  // The second tap on the group closes it. With its rows gone, no subscription to a trigger may
  // remain.
  await expect.poll(SoftTriggerStore.getTriggerSubscriptions).toEqual([]);
});
