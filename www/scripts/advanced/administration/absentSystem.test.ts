/*
 * Runs the systems panel in a real browser page against a demo web service, and checks what
 * becomes of typed and ticked input while a system drops out of the service's list and returns.
 * The panel, its container and the bus subscription are made once and serve both tests, so they
 * share one state. Each test takes its own demo and service from `administerGate`, whose clean-up
 * empties that state again. A test opens a page, then calls `leaveOut` and `bringBack` in turn,
 * and looks at the page after each.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import { passUntilBelieved } from '../../../../test/browser/passUntilBelieved';
import { stopTimers } from '../../../../test/browser/stopTimers';
import * as KZWEB2 from '../../api-v2';
import { publish, subscribe } from '../core/bus';
import { mode } from '../core/types';
import { getSystem } from '../state/queries';
import { state } from '../state/state';
import { unsavedForms } from '../systems/askToLogOut';
import { keepSystems } from '../systems/keepSystems';
import { logIn } from '../systems/logIn';
import { StateManager } from '../systems/StateManager';
import { serviceLinks } from '../systems/serviceLinks';
import { startSystems } from '../systems/startSystems';
import { listsOf } from '../systems/systemLists';
import { SystemsPanel } from './SystemsPanel';

const { urls } = KZWEB2;

new StateManager();
const container = document.createElement('div');
document.body.append(container);
new SystemsPanel({ container });
subscribe(
  'serverListRetrieved',
  (_systems, added) => void startSystems(added.map(({ server }) => server.id)),
);

/** An administrator of the North Gate, which the web service leaves out of its list and names again. */
async function administerGate() {
  const demo = await startDemo({ anyOrigin: true, recorders: ['warehouse', 'northGate'] });
  const service = new KZWEB2.Service(demo.url);
  const websocket = new KZWEB2.LegacyWebSocketHandler(service);
  Object.assign(service, { ignoreXss: true, csrf: true, websocket });
  await answerOf((callback) => service.getResourceKey(callback));
  // The panel ignores `loadConfigPage` outside configuration mode, so this has to come before a
  // test opens its page.
  publish('modeChange', mode.configuration);
  // Registered before the steps that can fail, so that a log-in that goes wrong still leaves
  // nothing behind for the next test. The array is emptied in place because the state is shared,
  // and the count of two below would otherwise start from old entries.
  onTestFinished(() => {
    publish('modeChange', mode.live);
    websocket.close();
    state.serversInfo.length = 0;
    localStorage.clear();
  });
  stopTimers();
  keepSystems(service);
  await expect.poll(() => state.serversInfo.length).toBe(2);
  // The gate is told from the other recorder by its need of a log-in, not by its name or its place
  // in the list.
  const system = state.serversInfo.map(({ instance }) => instance).find(({ server }) => server.loginRequired);
  if (!system) throw new Error('The gate is missing.');
  await logIn(system, { by: 'password', username: 'admin', password: 'gate' });
  const { id } = system.server;

  const renew = () => passUntilBelieved(() => serviceLinks.systems?.join());
  const notice = page.getByText('You cannot access North Gate right now.');
  // The demo's answer must change before the list is fetched again. The notice is the text with
  // which the panel pauses the page, so seeing it proves that the absence has reached the panel.
  const leaveOut = async () => {
    await demo.answer(urls.getServerList, { lists: 'first' });
    await renew();
    await expect.element(notice).toBeVisible();
  };
  const bringBack = async () => {
    await demo.answer(urls.getServerList);
    await renew();
    // Looked up by id on each poll, since there may be no such system while it is away. The panel
    // reopens the waiting page only for a loaded system, hence the wait for this before the notice
    // is expected to go.
    await expect.poll(() => getSystem(id)?.loaded).toBe(true);
    await expect.element(notice).not.toBeInTheDocument();
  };
  return { demo, system, leaveOut, bringBack };
}

/**
 * A locator searches anew at each use, so the same call works before the page is taken away and
 * after it is back.
 */
const field = (name: string) => page.getByRole('textbox', { name, exact: true });

test('what is typed and ticked outlives a while in which the web service does not list its system', async () => {
  const { system, leaveOut, bringBack } = await administerGate();
  const { id } = system.server;
  publish('loadConfigPage', 'pageUsers', id);
  await page.getByRole('row').filter({ hasText: 'guard' }).click();
  await field('Username').fill('night guard');
  await field('Password').fill('lantern');
  const camera = page.getByRole('treeitem', { name: 'Back door' });
  // A missing tick area would pass unnoticed here, and the expectation that follows catches it.
  camera.element().querySelector<HTMLElement>('.tickArea')?.click();
  await expect.element(camera).toHaveAttribute('aria-checked', 'true');

  await leaveOut();
  await expect.element(field('Username')).not.toBeInTheDocument();
  // The form is out of the document by now but still counts as unsaved.
  expect(unsavedForms.size).toBe(1); // whoever closes the client is asked
  await bringBack();
  await expect.element(field('Username')).toHaveValue('night guard');
  await expect.element(field('Password')).toHaveValue('lantern');
  await expect.element(camera).toHaveAttribute('aria-checked', 'true');
  // The panel remembers what had the focus when the page was paused and settles the focus after
  // reopening it. The body would be the active element if that had been lost.
  expect(document.activeElement).not.toBe(document.body);

  // Opening another page ends the waiting, so this time the return of the system doesn't reopen
  // the users by itself. The test has to open them, and finds the name kept but the password gone.
  await leaveOut();
  publish('loadConfigPage', 'pageClient');
  await bringBack();
  publish('loadConfigPage', 'pageUsers', id);
  await expect.element(field('Username')).toHaveValue('night guard');
  await expect.element(field('Password')).toHaveValue(''); // somebody else may sit there by now
});

test('a camera finds its page again, with what is ticked in a dialog there, and is told to be gone if it is by then', async () => {
  const { demo, system, leaveOut, bringBack } = await administerGate();
  const { id } = system.server;
  await expect.poll(() => system.devices.length).toBe(2);
  const { cameras, devices } = system;
  const camera = cameras.find(({ name }) => name === 'Back door');
  // Both ids are compared as text, so the match doesn't depend on their types.
  const device = devices.find(({ cameraInfo }) =>
    cameraInfo.some((info) => `${info.id}` === `${camera?.id}`),
  );
  publish('loadConfigPage', 'pageSystemCameraSettings', id, [device, camera]);
  await page.getByRole('button', { name: 'Apply to Other Cameras…' }).click();
  const other = page.getByRole('row').getByRole('checkbox', { name: 'Front door' });
  await other.click();

  await leaveOut();
  await expect.element(other).not.toBeInTheDocument();
  await bringBack();
  // This is the state in which the single click above left the box.
  await expect.element(other).not.toBeChecked();

  await leaveOut();
  // The camera goes while its system is away, when the panel pays no heed to camera lists. The
  // page therefore comes back first, and only the next list without this camera makes the panel
  // leave it and show the alert.
  await demo.deleteItem(id, 'cameras', 'Back door');
  await bringBack();
  await passUntilBelieved(() => listsOf(system).cameras.join());
  await expect.element(page.getByText('This camera has been deleted or disabled.')).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).click();
});
