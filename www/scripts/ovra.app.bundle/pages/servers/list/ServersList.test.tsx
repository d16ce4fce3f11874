/*
 * Draws the real list in a browser and drives it through the actions and stores that the
 * application uses. The tests set up recorders and web services, render, and then compare visible
 * texts and the labels of the checkboxes with what the state should give. As stores change after
 * the drawing, most expectations poll until the page has caught up. Selection, sort order and
 * filter are kept under the id of the list, outside the component, so they can be set before it is
 * drawn.
 */
import { flushSync } from 'react-dom';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { addService } from '../../../../../../test/browser/addService';
import { listRecorders } from '../../../../../../test/browser/knownRecorders';
import { render } from '../../../../../../test/browser/render';
import type * as KZWEB2 from '../../../../api-v2';
import HistoryActions from '../../../actions/HistoryActions';
import ServerActions from '../../../actions/ServerActions';
import ServiceActions from '../../../actions/ServiceActions';
import SystemAlertsActions from '../../../actions/SystemAlertsActions';
import UiStateActions from '../../../actions/UiStateActions';
import { PageTypes } from '../../../libs/PageTypes';
import { ListSortTypes } from '../../../libs/SortUtils';
import ApplicationStore from '../../../stores/ApplicationStore';
import { stateContainer } from '../../../stores/container';
import { filterList, rotateListSort } from '../../../stores/container/list';
import { ServerLoginTypes } from '../../../types/ServerLoginTypes';
import { getServerKey } from '../../../types/StoreUtils';
import { ServersList } from './ServersList';

const ID = 'server-list';
/**
 * The labels of the checkboxes from top to bottom, which makes one comparison cover both which
 * rows there are and their order. A row without a box doesn't appear here.
 */
const getNames = () =>
  page
    .getByRole('checkbox')
    .elements()
    .map((box) => box.getAttribute('aria-label'));

const {
  disableService,
  performAddressSelectionError,
  fetchAddressesError,
  fetchResourceKeyError,
  fetchServersError,
  fetchServersSuccess,
} = ServiceActions;
/**
 * Of the three reasons used here, "silent" has no text of its own in renderStatusText and gets the
 * default one.
 */
const isSilent = (service: KZWEB2.Service) => performAddressSelectionError(service, 'silent');
const HINT = 'Tick the servers that you want.';
const add = () => addService('http://gate.example');
const SILENCE = 'No answer. Check the address, the network, and whether this device trusts the certificate.';

// The events run after the drawing, so the row has to follow them. Without any event a service
// that was just added already counts as connecting. The fifth case shows that silence is explained
// in the same way after a successful listing.
test.each<{ events: ((service: KZWEB2.Service) => void)[]; text: string }>([
  { events: [], text: 'Connecting' },
  { events: [ServiceActions.disableService], text: 'Disabled' },
  { events: [(service) => fetchServersSuccess(service, [])], text: 'Connected' },
  { events: [isSilent], text: SILENCE },
  {
    events: [(service) => fetchServersSuccess(service, []), isSilent],
    text: SILENCE,
  },
  {
    events: [(service) => performAddressSelectionError(service, 'foreign')],
    text: 'This may be another web service than yours. If it is the right one, enter its address again.',
  },
  {
    events: [(service) => performAddressSelectionError(service, 'unsupported')],
    text: 'This web service is too old. It must be version 7.6 or later.',
  },
  {
    events: [fetchResourceKeyError, fetchAddressesError, fetchServersError],
    text: 'The web service answers, but did not list its servers. Try again in a moment, or ask its administrator.',
  },
])('a web service without recorders is listed with the words "$text"', async ({ events, text }) => {
  const service = addService('http://gate.example');
  render(<ServersList id={ID} />);
  for (const event of events) event(service);
  await expect.element(page.getByText(text, { exact: true })).toBeVisible();
  expect(getNames()).toEqual([`${service.hostUrl}/`]);
});

// The hint needs two things: no recorder is enabled, and there is something a tick can help,
// namely a listed recorder or a disabled service. A service that is connecting or silent is
// neither, so the plain count stands there.
test.each([
  { what: 'recorders that are all off', site: () => listRecorders(2), text: HINT },
  { what: 'a web service that was left off for want of them', site: () => disableService(add()), text: HINT },
  { what: 'a recorder that is the only one', site: () => listRecorders(1), text: 'Displaying 1 server.' },
  { what: 'a web service that has yet to list them', site: () => add(), text: 'Displaying 1 server.' },
  { what: 'a web service that is out of reach', site: () => isSilent(add()), text: 'Displaying 1 server.' },
  {
    what: 'others beside one that is in use',
    // Two calls make 1 + 2 = 3 rows. The recorder that came alone is in use, which is enough to
    // keep the hint away although the other two are off.
    site: () => [listRecorders(1), listRecorders(2)],
    text: 'Displaying 3 servers.',
  },
])('above $what stands "$text"', async ({ site, text }) => {
  site();
  render(<ServersList id={ID} />);
  await expect.element(page.getByRole('status')).toHaveTextContent(text);
});

test('the first tick ends the hint, and moves no row away from under the next one', async () => {
  listRecorders(3);
  await page.viewport(320, 568);
  render(<ServersList id={ID} />);
  // The lowest of the three rows: whatever changes its height above would push this one.
  const last = page.getByRole('checkbox', { name: 'Recorder 2' });
  await expect.element(page.getByText(HINT)).toBeVisible();
  const before = last.element().getBoundingClientRect().top;
  await page.getByRole('checkbox', { name: 'Recorder 0' }).click();
  // The new count proves that the tick has been drawn. Measured earlier, the position would be the
  // old one in any case.
  await expect.element(page.getByText('Displaying 3 servers.')).toBeVisible();
  expect(last.element().getBoundingClientRect().top).toBe(before);
});

test('recorders come first, sorted and filtered by what their rows show', async () => {
  const [one, ten, two] = listRecorders(3);
  if (!one || !ten || !two) throw new Error('There are three recorders.');
  // The second recorder is renamed, so that the order of text and that of numbers differ:
  // "Recorder 10" stands before "Recorder 2".
  Object.assign(ten, { name: 'Recorder 10' });
  addService('http://silent.example');
  ServerActions.enableServer(two);
  ServerActions.performLoginSuccess(two, ServerLoginTypes.none);
  render(<ServersList id={ID} />);
  const silent = 'http://silent.example/';
  await expect.poll(getNames).toEqual(['Recorder 0', 'Recorder 10', 'Recorder 2', silent]);

  // The first turn sorts from A to Z, the second from Z to A. The web service stays below the
  // recorders in both, as the two groups are never mixed.
  for (const sort of [ListSortTypes.alphabetical, ListSortTypes.reverseAlphabetical]) {
    stateContainer.dispatch(rotateListSort(ID));
    const recorders = ['Recorder 0', 'Recorder 10', 'Recorder 2'];
    if (sort === ListSortTypes.reverseAlphabetical) recorders.reverse();
    await expect.poll(getNames).toEqual([...recorders, silent]);
  }
  // A third turn leaves the reverse order. Otherwise the pairs below would be found the wrong way
  // round.
  stateContainer.dispatch(rotateListSort(ID));

  // A text may run across name, address and state, and its case doesn't matter. "connect" finds
  // both "Connected" and "Connecting" but not "Disabled", and ".*" is taken literally. It has to
  // stay last, because the expectations after the loop need the empty list: none of 3 recorders
  // and 1 service.
  const found = {
    '10 https://GATE': ['Recorder 10'],
    disabled: ['Recorder 0', 'Recorder 10'],
    connect: ['Recorder 2', silent],
    'silent.example/ connecting': [silent],
    '.*': [],
  };
  for (const [text, names] of Object.entries(found)) {
    stateContainer.dispatch(filterList(ID, text));
    await expect.poll(getNames).toEqual(names);
  }
  await expect.element(page.getByText('No available servers')).toBeVisible();
  await expect.element(page.getByText('Displaying 0 of 4 servers.')).toBeVisible();
});

test('a web service of which no recorder was used lately is listed by itself, without a box that would switch on all', async () => {
  const [recorder] = listRecorders(2);
  if (!recorder) throw new Error('There are two recorders.');
  // Registered before the change, so that the selection is put back even when the test fails.
  onTestFinished(() => UiStateActions.setListSelection({ id: ID, selected: 'all' }));
  UiStateActions.setListSelection({ id: ID, selected: 'recent' });
  render(<ServersList id={ID} />);
  await expect.element(page.getByRole('button', { name: 'https://gate.example/' })).toBeVisible();
  // The service is there as a button, yet without a box: it is connected and its two recorders are
  // known.
  expect(getNames()).toEqual([]);
  // One recent recorder now represents its connected service, whose own row goes.
  HistoryActions.addItem({ key: recorder.service.slug, itemId: getServerKey(recorder), itemType: 'server' });
  await expect.poll(getNames).toEqual(['Recorder 0']);
});

test('when one of fifty recorders changes its state, only its row is drawn', async () => {
  const [first, second] = listRecorders(50);
  if (!first || !second) throw new Error('There are fifty recorders.');
  // With one recorder on beforehand, switching on the second doesn't end the hint. The header
  // would otherwise be drawn again too, and its translations would be counted.
  ServerActions.enableServer(first);
  render(<ServersList id={ID} />);
  await expect.element(page.getByText('Recorder 1', { exact: true })).toBeVisible();
  // Every row that is drawn translates its state.
  const translate = vi.spyOn(KZ, '_');
  onTestFinished(() => translate.mockRestore());
  // React draws before flushSync returns, so the calls can be counted at once, without polling.
  flushSync(() => ServerActions.enableServer(second));
  expect(translate.mock.calls.flat()).toEqual(['Connecting']);
});

test('a recorder that is connected with errors leads to the alerts, where there are any', async () => {
  const [recorder] = listRecorders(1);
  if (!recorder) throw new Error('There is one recorder.');
  ServerActions.enableServer(recorder);
  ServerActions.performLoginSuccess(recorder, ServerLoginTypes.none);
  ServerActions.fetchCamerasError(recorder);
  render(<ServersList id={ID} />);
  await expect.element(page.getByText('Connected (with errors)')).toBeVisible();
  // The status alone doesn't bring the link, as it also needs a config alert in the store. The
  // line before has waited for the status, so this absence isn't just a page not yet drawn.
  await expect.element(page.getByRole('button', { name: 'More Info' })).not.toBeInTheDocument();
  SystemAlertsActions.addConfigAlert({
    service: recorder.service,
    server: recorder,
    description: 'No cameras.',
  });
  // Aims close to the upper edge of the link instead of its middle, so that a tap there has to
  // work as well.
  await page.getByRole('button', { name: 'More Info' }).click({ position: { x: 20, y: 4 } });
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.systemAlerts);
});
