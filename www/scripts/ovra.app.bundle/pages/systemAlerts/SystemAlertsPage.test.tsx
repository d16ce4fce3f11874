/*
 * Runs the whole alerts page in a browser against the real stores and actions, with a fake phone
 * that records opened addresses and e-mails. Alerts are raised through the actions, and the
 * results are read from the drawn headings, the focus and the stores. The stores are shared by the
 * tests, so each test starts from a reset. Where a change is drawn later, as after a filter or a
 * swipe, the expectation polls.
 */
import { flushSync } from 'react-dom';
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { finger } from '../../../../../test/browser/finger';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PushNotificationsActions from '../../actions/PushNotificationsActions';
import ServiceActions from '../../actions/ServiceActions';
import SystemAlertsActions from '../../actions/SystemAlertsActions';
import { OemContent } from '../../libs/OemContent';
import { PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { stateContainer } from '../../stores/container';
import { setShowWebServiceUpdateAlerts } from '../../stores/container/settings';
import ServerStore from '../../stores/ServerStore';
import { PushNotificationTypes } from '../../types/PushNotificationTypes';
import { SystemAlertsPage } from './SystemAlertsPage';

const { addConfigAlert, loadStorageData, dismissWhatsNewAlert } = SystemAlertsActions;

const OUT_OF_DATE = 'Web Service Update Available';
const WHATS_NEW = `Whats New in Brinmoor Mobile ${OemContent.version}`;
const NO_ALERTS = 'There are no alerts at this time.';

beforeEach(() => {
  // The What's New alert is dismissed after the reset, so that a test sees it just when it loads
  // storage data itself.
  ApplicationActions.resetAllData();
  dismissWhatsNewAlert();
});

const addOutdatedService = (name: string) => {
  const service = addService(`http://${name.toLowerCase()}.example`, { name });
  ServiceActions.setVersion(
    service,
    new KZWEB2.ServiceVersion(22, 3, 0, 1),
    new KZWEB2.ServiceVersion(24, 9, 2),
  );
  return service;
};

const show = () => render(<SystemAlertsPage />).container.style.setProperty('height', '100vh');
/**
 * The card for an empty list has a heading too, so "no alerts" shows up here as one title, not as
 * an empty array.
 */
const getTitles = () => [...document.querySelectorAll('article h2')].map(({ textContent }) => textContent);
/**
 * A dismissal puts the focus on a card's heading, so its text tells which card has it.
 */
const getFocused = () => document.activeElement?.textContent;
/**
 * Without the exact match, "Dismiss" would find "Dismiss All" as well.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const filter = (text: string) => userEvent.fill(page.getByRole('textbox', { name: 'Filter' }), text);

// Both errors belong to one service and so share one card, which makes two cards with the outdated
// service.
test('a filter finds what a card says, but neither its buttons nor its subtitle', async () => {
  const service = addService('http://gate.example', { name: 'North Site' });
  const server = new KZWEB2.Server(service, 'Dock', '1');
  addConfigAlert({ service, description: 'No version.' });
  addConfigAlert({ service, server, description: 'No cameras.' });
  addOutdatedService('Mill');
  show();
  expect(getTitles()).toEqual([OUT_OF_DATE, 'Connection Errors']);
  const lines = [...document.querySelectorAll('article li')].map(({ textContent }) => textContent);
  expect(lines).toEqual(['No version.', 'Dock: No cameras.']);

  // "ERRORS NORTH" runs from the title into the first line, so case is ignored and the texts are
  // searched as one. "Available Mill" would need the subtitle and "Configure" a button, and
  // neither is searched.
  for (const [text, titles] of [
    ['ERRORS NORTH', ['Connection Errors']],
    ['dock: no', ['Connection Errors']],
    ['version 22.03.0.1, the latest is version 24.09.2.0', [OUT_OF_DATE]],
    ['Available Mill', [NO_ALERTS]],
    ['Configure', [NO_ALERTS]],
  ] as const) {
    await filter(text);
    await expect.poll(getTitles, { message: text }).toEqual(titles);
  }
  // The filter still holds "Configure" here, which matches neither card.
  await expect.element(page.getByText('Displaying 0 of 2 alerts')).toBeVisible();
  await filter('');
  await expect.element(page.getByText('Displaying 2 alerts')).toBeVisible();
});

test('an update is asked for by e-mail, and made in the system browser once its page answers', async () => {
  const phone = startFakePhone();
  const service = addOutdatedService('Gate');
  show();
  // Nothing has been determined about the update page yet, so e-mail is the one way offered.
  expect(button('Update').query()).toBe(null);
  await button('Email').click();
  ServiceActions.canUpdateDirectRequestDetermined({ service, canDirectRequest: true });
  await button('Update').click();
  // The second e-mail is written with the address known, and so gains a line that the first one
  // lacks.
  await button('Email').click();

  const updatePage = 'http://gate.example/service.web';
  expect(phone.openedAddresses).toEqual([updatePage]);
  const state =
    'The web service located at http://gate.example is running version 22.03.0.1, the latest is version 24.09.2.0.';
  const subject = 'Brinmoor Mobile - Web Service Update Available';
  expect(phone.emails).toEqual([
    { recipient: '', subject, body: state },
    { recipient: '', subject, body: `${state}\nYou can update this service by visiting ${updatePage}` },
  ]);
  // Neither the e-mails nor the visit to the page dismiss the alert.
  expect(getTitles()).toEqual([OUT_OF_DATE]);
});

test('a card goes by its button or a swipe to the left, and the focus moves on to the next', async () => {
  const phone = startFakePhone();
  // Loading empty storage data brings back the What's New alert that was dismissed before the
  // test.
  loadStorageData({});
  const service = addOutdatedService('Gate');
  addConfigAlert({ service, description: 'No version.' });
  show();
  expect(getTitles()).toEqual(['Upgrade to the new app!', OUT_OF_DATE, 'Connection Errors', WHATS_NEW]);
  await button('Download Now').click();
  await button('View Release Notes').click();
  expect(phone.openedAddresses).toEqual([expect.stringContaining('android'), OemContent.url.whatsNew]);

  // The first of four cards goes, and the heading now at index 0 gets the focus.
  await button('Dismiss').first().click();
  expect([getTitles().length, getFocused()]).toEqual([3, OUT_OF_DATE]);
  // The card slides out before it is dismissed, hence the poll.
  await finger.drag(page.getByRole('article').first().element(), { x: -150, y: 0 });
  await expect.poll(getTitles).toEqual(['Connection Errors', WHATS_NEW]);
  expect(getFocused()).toBe('Connection Errors');
  // The card at index 1 was the last, so no heading has that index any more and the focus falls
  // back to the last one left.
  await button('Dismiss').last().click();
  expect(getFocused()).toBe('Connection Errors');
  // With one card left the name is unique; after it, the heading of the empty list's card takes
  // the focus.
  await button('Dismiss').click();
  expect([getTitles(), getFocused()]).toEqual([[NO_ALERTS], NO_ALERTS]);
});

test('whoever misses notifications since the phone allows none is led to those that they have chosen', async () => {
  startFakePhone();
  PushNotificationsActions.loadStorageData({
    subscriptions: [{ key: 'siren', type: PushNotificationTypes.eventMonitoring, serviceKey: 'web1' }],
  });
  SystemAlertsActions.addSilentPhoneAlert();
  show();
  await expect.element(page.getByText('No notifications reach this phone.')).toBeVisible();
  await button('Configure').click();
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.pushnotificationsettingspage);
  await button('Dismiss').click();
  // Once dismissed, the alert doesn't return when it is added again.
  SystemAlertsActions.addSilentPhoneAlert(); // as after the next pause
  expect(getTitles()).toEqual([NO_ALERTS]);
});

test('the menu button is marked for what the page shows, as web services and settings change', async () => {
  const isMarked = () => button('Menu').element().hasAttribute('aria-description');
  // Names the service by its key before any such service exists, as stored data can; the alert
  // stays hidden until the service is there and a newer version is known.
  const outdated = { service: 'gate', version: '24.6.1.0', dismissed: false };
  loadStorageData({ outOfDateWebService: [outdated] });
  dismissWhatsNewAlert();
  show();
  expect([getTitles(), isMarked()]).toEqual([[NO_ALERTS], false]);
  await expect.element(button('Dismiss All')).toHaveAttribute('aria-disabled', 'true');

  // flushSync draws the change at once, so that the next line can read the page without polling.
  flushSync(() => void addService('http://gate.example', { slug: 'gate' }));
  expect([getTitles(), isMarked()]).toEqual([[NO_ALERTS], false]); // nobody has said yet what the latest version is
  flushSync(() => void ServiceActions.kzFileInfoRetrieved(new KZWEB2.ServiceVersion(24, 9, 2)));
  expect([getTitles(), isMarked()]).toEqual([[OUT_OF_DATE], true]);
  flushSync(() => void stateContainer.dispatch(setShowWebServiceUpdateAlerts(false)));
  expect([getTitles(), isMarked()]).toEqual([[NO_ALERTS], false]);
});

// Three alerts exist: the setting hides the update, and the filter hides the one of the second
// service. Just the third is on the page when the button is pressed.
test('"Dismiss All" leaves the alerts that the user doesn\'t see: of a kind that is left out, or beside a filter', async () => {
  const [service, mill] = [addOutdatedService('Gate'), addService('http://mill.example')];
  addConfigAlert({ service, description: 'No version.' });
  addConfigAlert({ service: mill, description: 'No servers.' });
  stateContainer.dispatch(setShowWebServiceUpdateAlerts(false));
  show();
  await filter('no version');
  await button('Dismiss All').click();
  await expect.poll(getTitles).toEqual([NO_ALERTS]);
  // The button follows what is shown: it is disabled although two alerts are still kept.
  await expect.element(button('Dismiss All')).toHaveAttribute('aria-disabled', 'true');
  await filter('');
  // Lifting the filter and the setting brings both survivors back.
  stateContainer.dispatch(setShowWebServiceUpdateAlerts(true));
  await expect.poll(getTitles).toEqual([OUT_OF_DATE, 'Connection Errors']);
  await expect.element(page.getByText('No servers.')).toBeVisible();
});

// The history starts with the recorder pages already in it, before the alerts page.
test('the errors of a web service lead to its recorders and back, also where these were open before', async () => {
  const { live, servers, serverDetails, systemAlerts } = PageTypes;
  for (const pageId of [live, servers, serverDetails, systemAlerts]) ApplicationActions.changePage(pageId);
  addConfigAlert({ service: addService('http://gate.example'), description: 'No version.' });
  show();
  await button('Configure').click();
  await button('Configure').click(); // the page is still drawn while the next one loads
  // The older entries of the recorder pages are gone, so going back from the recorders leads to
  // the alerts; the second click adds no second entry.
  expect(ApplicationStore.getState().pageHistory).toEqual([live, systemAlerts, servers]);
  expect(ServerStore.isMenu()).toBe(false);
  expect(getTitles()).toEqual(['Connection Errors']);
});
