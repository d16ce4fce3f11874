/*
 * Runs the whole overview page against demo web services and checks what a user gets to see, from
 * the first list of recorders to log-ins, ended sessions and failures. Each test starts its demos,
 * passes them to open, which turns them into services and draws the page, and then waits for
 * headings, pictures or texts. The demos also count requests and can be told to fail, so a test
 * can check what was asked and when.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { type Demo, startDemo } from '../../../../../test/browser/demo';
import { render } from '../../../../../test/browser/render';
import ServerActions from '../../actions/ServerActions';
import { UxConstants } from '../../libs/UxConstants';
import store from '../../store';
import { deleteWebService } from '../../store/service';
import { findWebService } from './findWebService';
import { OverviewPage } from './OverviewPage';

function open(...demos: readonly Demo[]): void {
  const services = demos.map(({ url }) => findWebService(url));
  // The store is shared by the tests, so each one takes its web services out again.
  onTestFinished(() => services.forEach(({ slug }) => void store.dispatch(deleteWebService(slug))));
  render(
    <div style={{ height: '100vh' }}>
      <OverviewPage services={services} />
    </div>,
  );
}

/** Enters a log-in that is refused, then the right one, for which only the password has to be typed again. */
async function logInAtSecondTry(): Promise<void> {
  await page.getByLabelText('User name').fill('operator');
  await page.getByLabelText('Password').fill('guess');
  await page.getByRole('button', { name: 'Log in' }).click();
  await expect.element(page.getByText('Login Failed')).toBeVisible();
  // The right password has a space, an umlaut and an ampersand, so it arrives intact only if it is
  // encoded properly. The user name is still there from the first try.
  await page.getByLabelText('Password').fill('pä ss&1');
  await page.getByRole('button', { name: 'Log in' }).click();
}

test('every web service shows the recorders that are open to all, with their cameras', async () => {
  // Two web services on one page: the recorders of one must not displace those of the other.
  open(await startDemo(), await startDemo({ recorders: ['warehouse'] }));
  await expect.element(page.getByRole('heading', { name: 'Main Gate' })).toBeVisible();
  await expect.element(page.getByRole('img', { name: 'Main Gate' })).toBeVisible();
  await expect.element(page.getByRole('heading', { name: 'Warehouse' })).toBeVisible();
});

test('a recorder that wants a log-in refuses a wrong password, and takes the right one', async () => {
  open(await startDemo({ recorders: ['northGate'] }));
  await logInAtSecondTry();
  await expect.element(page.getByRole('heading', { name: 'Front door' })).toBeVisible();
});

test('a recorder that has ended the session says so, and can be logged in to again', async () => {
  // Only intervals are faked, so the test can jump to the next session check while timeouts go on
  // as usual.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const demo = await startDemo({ recorders: ['oldMill'] });
  open(demo);
  await expect.element(page.getByRole('img', { name: 'Mill Race' })).toBeVisible();
  await expect.poll(() => demo.requests('login.web')).toHaveLength(2); // the log-in, and the first check

  // The sessions end after the first check is through, so it is the next one, a slow interval
  // later, that notices.
  await demo.endSessions();
  vi.advanceTimersByTime(UxConstants.interval.slow);
  await expect.element(page.getByText('Connection Failed')).toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.element(page.getByText('Connected')).toBeVisible();
});

test('a recorder that waits for its log-in is still offered after a restart', async () => {
  const demo = await startDemo({ recorders: ['northGate'] });
  const { slug } = findWebService(demo.url);
  // Puts the recorder into the state of an earlier run, known but switched off. With no recorder
  // enabled, the web service has to be listed all the same.
  ServerActions.loadStorageData({ servers: [{ serverKey: `${slug}/1/`, enabled: false }] });
  open(demo);
  await expect.element(page.getByRole('heading', { name: 'North Gate' })).toBeVisible();
  expect(await demo.requests('serverlist.web')).toHaveLength(1);
});

test('a web service that wants a log-in of its own refuses a wrong password, and takes the right one', async () => {
  // Here it is the web service that asks, so the same form stands in its section, before any
  // recorder is known.
  open(await startDemo({ recorders: ['warehouse'], serviceLogin: 'qdm' }));
  await logInAtSecondTry();
  await expect.element(page.getByRole('heading', { name: 'Front door' })).toBeVisible();
});

test('a web service that fails says how, and can be asked again', async () => {
  const demo = await startDemo();
  await demo.answer('serverlist.web', { fault: 'drop' });
  open(demo);
  await expect.element(page.getByText('Connection Failed')).toBeVisible();

  // The fault lasts until it is released, so this has to come before the second try.
  await demo.release('serverlist.web');
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.element(page.getByRole('heading', { name: 'Main Gate' })).toBeVisible();
});
