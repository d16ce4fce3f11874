import type { ReactNode } from 'react';
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { connectSite, nextTurn } from '../../../../../test/browser/connectedSite';
import { startDemo } from '../../../../../test/browser/demo';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { nextAction } from '../../../../../test/browser/nextAction';
import { auth, serverDefaults } from '../../../../../test/browser/operator';
import { render } from '../../../../../test/browser/render';
import ApplicationActions from '../../actions/ApplicationActions';
import PushNotificationsActions from '../../actions/PushNotificationsActions';
import ServiceActions from '../../actions/ServiceActions';
import UiStateActions from '../../actions/UiStateActions';
import { PageTypes } from '../../libs/PageTypes';
import { EventMonitorSubscription } from '../../libs/push/EventMonitorSubscription';
import { PageRouter } from '../../PageRouter';
import { Snackbar } from '../../Snackbar';
import ApplicationStore from '../../stores/ApplicationStore';
import { stateContainer } from '../../stores/container';
import { deleteWebService } from '../../stores/container/service';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import { resetAllData } from '../../utils/storage/container';
import { PushNotifyProfilesPage } from './PushNotifyProfilesPage';
import { PushNotifyRulesPage } from './PushNotifyRulesPage';

beforeEach(() => {
  forgetRun();
  stateContainer.dispatch(resetAllData()); // the filter text
});

type Options = { isFcmRefused?: boolean; platform?: 'Android' | 'iOS' };

async function open(content: ReactNode, { isFcmRefused = false, platform = 'Android' }: Options = {}) {
  const site = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  const { phone, demo, service } = site;
  phone.shell.device = { platform, model: '', version: '14' };
  await demo.refuseFcm(isFcmRefused);
  const told = nextAction(ServiceActions.fetchFCMCapabilitySuccess);
  ServiceActions.fetchFCMCapability(service);
  await told;
  await page.viewport(390, 844);
  const { container } = render(content);
  container.style.cssText = 'position: fixed; inset: 0';
  return site;
}

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const filter = (text: string) => userEvent.fill(page.getByLabelText('Filter', { exact: true }), text);
const listTicked = () =>
  [...document.querySelectorAll('[aria-pressed=true]')].map(({ textContent }) => textContent);
const countSubscriptions = () => Object.keys(PushNotificationsStore.getState().subscriptions).length;

const siren = 'c86e1a35-f20d-4b79-a4c8-5e9b0d7f3162';
function subscribeToSiren(): EventMonitorSubscription {
  const link = EventMonitoringStore.getLink(siren);
  if (!link) throw new Error('There is no such link.');
  const subscription = new EventMonitorSubscription(link, siren);
  PushNotificationsActions.addSubscription(subscription);
  return subscription;
}

test('a profile ticks what there is to see, and nothing comes of it before the user confirms', async () => {
  await open(<PushNotifyProfilesPage />);
  await expect.element(button('Apply')).toBeDisabled();
  await filter('DOCK DOOR'); // the text of one link opens its profile
  await button('Day Watch').click();
  const worthwhile = [
    'Day Watch',
    'Soft Trigger - Yard Lights',
    'Soft Trigger - Open Main Gate',
    'Security Integration Alert - Dock Door 2 Lock',
    'Security Integration Alert - Main Gate Lock',
    'Security Integration Alert - Side Gate Lock',
  ];
  await expect.poll(listTicked).toEqual(worthwhile);
  await button('Soft Trigger - Yard Lights').click();
  await expect.poll(listTicked).toHaveLength(5);
  await button('Revert').click();
  await expect.poll(listTicked).toEqual([]);
  await button('Soft Trigger - Siren').click();
  expect(countSubscriptions()).toBe(0);
  await button('Apply').click();
  expect(countSubscriptions()).toBe(1);
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.configuration);
});

test('a profile that is ticked opens where it leaves links out, and nowhere else', async () => {
  await open(<PushNotifyProfilesPage />);
  await button('Deliveries').click();
  await button('Day Watch').click();
  await expect.element(button('Soft Trigger - Siren')).toHaveAttribute('aria-pressed', 'false');

  await button('Collapse').click(); // there is one
  await button('Day Watch').click(); // unticks it
  await expect.poll(listTicked).toEqual(['Deliveries']);
  await expect.element(button('Soft Trigger - Siren')).not.toBeInTheDocument();
});

test('a subscription that comes back while the page is open is ticked, and stays when others are confirmed', async () => {
  await open(<PushNotifyProfilesPage />);
  await button('Deliveries').click();
  subscribeToSiren();
  await expect.poll(listTicked).toEqual(['Deliveries', 'Night Watch']);
  await button('Apply').click();
  expect(countSubscriptions()).toBe(2);
});

test('a subscription that is refused while the page is open is ticked no longer', async () => {
  await open(<PushNotifyProfilesPage />);
  const refused = subscribeToSiren();
  await expect.poll(listTicked).toEqual(['Night Watch']);
  PushNotificationsActions.subscribed(refused, 'Refused');
  await expect.poll(listTicked).toEqual([]);
  await expect.element(button('Apply')).toBeDisabled();
});

test('a link is notified of by whichever web service of its recorder reaches the phone', async () => {
  await open(<PushNotifyProfilesPage />, { isFcmRefused: true });
  const second = await startDemo({ recorders: ['depot'] });
  const able = addService(second.url, { auth, serverDefaults: { ...serverDefaults, useCredentials: false } });
  await expect.poll(() => EventMonitoringStore.getLinkSources(siren)).toHaveLength(2);
  await button('Ok').click();
  await filter('siren');
  await expect.element(button('Night Watch')).not.toHaveAttribute('aria-disabled', 'true');
  await button('Soft Trigger - Siren').first().click();
  await button('Apply').click();
  expect(PushNotificationsStore.getEventMonitorSubscriptions()).toMatchObject([{ service: able }]);
});

test('whoever leaves with ticks that they have not applied can do so afterwards, unless the web service is gone', async () => {
  const { service } = await open(
    <>
      <PageRouter />
      <Snackbar />
    </>,
  );
  const row = button('Person in the yard');
  const tickAndLeave = async () => {
    ApplicationActions.changePage(PageTypes.pushNotifyRules);
    await row.click();
    ApplicationActions.changePage(PageTypes.doors); // by the menu
    await expect.element(page.getByText('Your changes were not saved.')).toBeVisible();
    await expect.element(row).not.toBeInTheDocument();
  };

  await tickAndLeave();
  expect(countSubscriptions()).toBe(0);
  await button('Apply').click();
  expect(countSubscriptions()).toBe(1);
  await tickAndLeave(); // that unticks it
  await button('Apply').click();
  expect(countSubscriptions()).toBe(0);
  await tickAndLeave();
  stateContainer.dispatch(deleteWebService(service.slug));
  await button('Apply').click();
  expect(countSubscriptions()).toBe(0);
});

test('whoever has changed or reverted nothing, or has applied it, hears of nothing unsaved', async () => {
  await open(<PageRouter />);
  const row = button('Person in the yard');
  for (const last of ['Revert', 'Apply']) {
    ApplicationActions.changePage(PageTypes.pushNotifyRules);
    await row.click();
    await button(last).click();
    ApplicationActions.changePage(PageTypes.configuration);
    await expect.element(row).not.toBeInTheDocument();
    await nextTurn();
    expect(ApplicationStore.getActiveSnackbar()).toBeUndefined();
  }
});

test('clearing unticks the rows that are shown, and no others', async () => {
  await open(<PushNotifyRulesPage />);
  for (const name of ['Person in the yard', 'Vehicle waits at the gate']) await button(name).click();
  UiStateActions.setListSelection({ id: 'push-notify-rules-page', selected: 'subscribed' });
  await expect.poll(listTicked).toHaveLength(2);
  await filter('main gate harbour');
  await expect.poll(listTicked).toEqual(['Vehicle waits at the gate']);
  await button('Clear').click();
  await expect.element(page.getByText('No Available Analytic Rules')).toBeVisible();
  await expect.element(button('Clear')).toBeDisabled();
  await filter('');
  await expect.poll(listTicked).toEqual(['Person in the yard']);
});

test.each([
  { platform: 'Android', isFcmRefused: true, isDisabled: true },
  { platform: 'Android', isFcmRefused: false, isDisabled: false },
  { platform: 'iOS', isFcmRefused: true, isDisabled: false },
] as const)(
  'on $platform, with an old web service: $isFcmRefused, rows are disabled: $isDisabled',
  async (given) => {
    const { service } = await open(<PushNotifyRulesPage />, given);
    const dialog = page.getByRole('dialog', { name: 'Update Webservices' });
    expect(dialog.elements()).toHaveLength(given.isDisabled ? 1 : 0);
    if (given.isDisabled) {
      await expect.element(dialog).toHaveTextContent(service.hostUrl);
      await button('Ok').click();
    }
    await expect
      .poll(() => document.querySelectorAll('[data-row-name][aria-disabled]').length)
      .toBe(given.isDisabled ? 4 : 0);
  },
);
