/*
 * Checks when the demo is offered and what a tap on it does. A test starts a fake phone where the
 * section is to appear, since in a browser it draws nothing. The services known beforehand decide
 * whether the row is there, and the last test goes full circle from the tap through deletion to a
 * new offer.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { addService } from '../../../../../../test/browser/addService';
import { startFakePhone } from '../../../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../../../test/browser/forgetRun';
import { render } from '../../../../../../test/browser/render';
import ApplicationActions from '../../../actions/ApplicationActions';
import ServerActions from '../../../actions/ServerActions';
import { OemContent } from '../../../libs/OemContent';
import { PageTypes } from '../../../libs/PageTypes';
import ApplicationStore from '../../../stores/ApplicationStore';
import { stateContainer } from '../../../stores/container';
import { deleteWebService } from '../../../stores/container/service';
import ServerStore from '../../../stores/ServerStore';
import { AdvancedSettingsOtherSection } from './AdvancedSettingsOtherSection';

const demo = page.getByRole('button', { name: 'Demo' });
beforeEach(() => {
  forgetRun();
  // OemContent is shared between tests, so the address is noted before it is replaced and put back
  // when the test ends.
  const { url } = OemContent.demo;
  OemContent.demo.url = 'http://demo.test:81';
  onTestFinished(() => void Object.assign(OemContent.demo, { url }));
});

// Both addresses are compared as KZWEB2.Service gives them back. A missing scheme counts as http
// and a closing slash doesn't matter, so "demo.test:81" is the demo; another port, scheme or
// capital letter makes it a different service.
test.each([
  { known: 'nothing', urls: [], isOffered: true },
  { known: 'its address', urls: ['http://demo.test:81/'], isOffered: false },
  { known: 'its address without the scheme', urls: ['demo.test:81'], isOffered: false },
  { known: 'another port', urls: ['http://demo.test/'], isOffered: true },
  { known: 'the other scheme', urls: ['https://demo.test:81/'], isOffered: true },
  { known: 'other letters', urls: ['http://Demo.test:81/'], isOffered: true },
])('the demo is offered on a phone that knows $known: $isOffered', ({ urls, isOffered }) => {
  startFakePhone();
  for (const url of urls) addService(url);
  render(<AdvancedSettingsOtherSection />);
  expect(demo.elements()).toHaveLength(isOffered ? 1 : 0);
});

// No fake phone is started here, so the section stays away although the demo has an address and
// nobody has added it.
test('the demo is never offered in a browser', () => {
  render(<AdvancedSettingsOtherSection />);
  expect(demo).not.toBeInTheDocument();
});

test('the demo is added by a tap that leads to the servers, and offered again when it is deleted', async () => {
  startFakePhone();
  const { live, servers, systemsettingspage } = PageTypes;
  // The servers page is visited before the settings, so that the tap has to move it to the end of
  // the history and not list it twice.
  for (const pageId of [live, servers, systemsettingspage]) ApplicationActions.changePage(pageId);
  // Set beforehand, so that the false expected below is the work of the tap.
  ServerActions.setIsMenuButton(true);
  render(<AdvancedSettingsOtherSection />);
  await demo.click();
  expect(ApplicationStore.getState().pageHistory).toEqual([live, systemsettingspage, servers]);
  expect(ServerStore.isMenu()).toBe(false);
  const [service] = stateContainer.getState().service.services;
  expect(service).toMatchObject({
    name: OemContent.demo.name,
    url: 'http://demo.test:81',
    auth: { enabled: false },
    serverDefaults: { useCredentials: false },
  });
  // Nothing is rendered again by hand: the section has to notice by itself that the service came,
  // and later that it went.
  await expect.element(demo).not.toBeInTheDocument();

  stateContainer.dispatch(deleteWebService(service?.slug ?? ''));
  await expect.element(demo).toBeVisible();
});
