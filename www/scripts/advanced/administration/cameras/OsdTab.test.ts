/*
 * Drives the on-screen text tab in a real browser page against demo recorders, and checks both
 * what the page shows and which changes reach a recorder. Most tests begin with openTab, which
 * loads the second of two recorders, opens one of its cameras and waits until the text is read.
 * The demo can refuse, hold and release single requests, so a test decides which answer comes
 * when. The later tests turn to the dialog that hands the text on to other cameras: its selection,
 * its filter, its failures, and what happens on a timeout or a log-out.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { DemoOptions } from '../../../../../demo/steering';
import { answerOf, resultsOf } from '../../../../../test/browser/answerOf';
import { stopAging } from '../../../../../test/browser/stopTimers';
import type { Camera } from '../../../api-v2';
import { config } from '../../../api-v2/head/config';
import { urls } from '../../../api-v2/head/urls';
import { CameraOsdInfo } from '../../../api-v2/video/CameraOsdInfo';
import { publish, subscribe } from '../../core/bus';
import { mode } from '../../core/types';
import { getSystem } from '../../state/queries';
import { unsavedForms } from '../../systems/askToLogOut';
import { loadSystem } from '../../systems/loadSystem';
import { logIn } from '../../systems/logIn';
import { logOut } from '../../systems/logOut';
import { StateManager } from '../../systems/StateManager';
import { listsOf } from '../../systems/systemLists';
import { startDemoSystems } from '../../systems/testing/startDemoSystems';
import { openPage } from '../testing/openPage';

new StateManager();

const field = (name: string) => page.getByLabelText(name, { exact: true });
const list = (name: string) => page.getByRole('combobox', { name, exact: true });
/**
 * Without `exact`, "Apply" would match "Apply to Other Cameras…" as well.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const nameField = page.getByRole('textbox', { name: 'Camera name' });
const alert = page.getByRole('alertdialog');

/** Opens the tab of a camera of the second recorder, whose ids the first one uses as well. */
async function openTab(name: string, options: DemoOptions = {}) {
  const { demo, second } = await startDemoSystems({ recorders: ['depot', 'depot'], ...options });
  const { server } = second;
  await loadSystem(second);
  const find = (wanted: string): Camera => {
    const camera = second.cameras.find((listed) => listed.name === wanted);
    if (!camera) throw new Error(`There is no ${wanted}.`);
    return camera;
  };
  const open = (camera: Camera) => openPage('tabSystemCameraSettingsDisplay', second, [server.id, camera]);
  const camera = find(name);
  const tab = await open(camera);
  // The tab enables this button once the text is read and nothing is edited, so every test that
  // starts here has a stored text to work from.
  await expect.element(button('Apply to Other Cameras…')).toBeEnabled();
  const changes = async () =>
    (await demo.changes()).map(({ time: _time, recorder, id, fields }) => {
      // The recorders share their camera ids, so an id alone wouldn't show that a change went to
      // the wrong one. The recorder is checked here and then left out of what the tests compare.
      expect(`${recorder}`).toBe(server.id);
      return { id, fields };
    });
  return { demo, server, camera, find, open, tab, changes };
}

test('what no list offers stays as it is until another is chosen', async () => {
  const { camera, changes } = await openTab('Car Park West');
  const id = `${camera.id}`;
  // Yellow is merely what the list falls back to for a colour that it doesn't offer. The font, in
  // contrast, is added to its list under its own name.
  await expect.element(list('Color')).toHaveDisplayValue('Yellow');
  await expect.element(list('Font')).toHaveDisplayValue('Sans (not supported)');
  await expect.element(button('Apply')).toBeDisabled();

  await field('Time').click();
  await button('Apply').click();
  // Just the time display differs. Neither the fallback colour nor the font that isn't offered was
  // sent along as if the user had chosen it.
  await expect.poll(changes).toEqual([{ id, fields: { display: 3 } }]);
  await expect.element(button('Apply')).toBeDisabled();
  // Yellow stands there already, so the way over Red is what makes it a choice of the user. Now
  // 0xffff00 is sent, which the first change didn't contain.
  await list('Color').selectOptions('Red');
  await list('Color').selectOptions('Yellow');
  await list('Style').selectOptions('Bold');
  await button('Apply').click();
  await expect.poll(changes).toMatchObject([{}, { fields: { kzFontColor: 0xffff00, kzFontWeight: 1 } }]);

  // Without a text, nothing else of it counts.
  await list('Size').selectOptions('24');
  await list('On-screen text').selectOptions('None');
  await expect.element(list('Size')).toBeDisabled();
  await button('Apply').click();
  // The size 24 was chosen before the text was switched off, yet the change holds the position
  // alone.
  await expect.poll(changes).toEqual([expect.anything(), expect.anything(), { id, fields: { position: 0 } }]);
});

test('name and text count by the answer that each of them gets', async () => {
  const { demo, camera, changes } = await openTab('Reception');
  const refusal = { body: { success: false, errorText: 'The name is taken.' } };
  // One click on Apply sends the text and the name in separate requests. Here the one with the
  // name is refused, and the font must be stored all the same.
  await demo.answerOne({ path: urls.camera, method: 'POST', parameter: 'name' }, refusal);
  await nameField.fill('Tom & Jerry <b>');
  await list('Font').selectOptions('Verdana');
  await expect.element(button('Apply to Other Cameras…')).toBeDisabled();
  await button('Apply').click();
  await expect
    .element(alert)
    .toHaveTextContent('Reception Failed to update the camera name. The name is taken.');
  await button('OK').click();
  expect(await changes()).toEqual([{ id: `${camera.id}`, fields: { fontName: 'Verdana' } }]);
  // The refused name stays in the field as an unsaved edit, exactly as typed, while the camera
  // keeps its former one.
  await expect.element(nameField).toHaveValue('Tom & Jerry <b>');
  expect(camera.name).toBe('Reception');
  await button('Cancel').click();
  await expect.element(nameField).toHaveValue('Reception');
  // Cancel takes back the name but not the font, because Verdana was confirmed and is now the
  // stored text.
  await expect.element(list('Font')).toHaveDisplayValue('Verdana');

  // The same the other way round: the text is refused and the name goes through, so Cancel has to
  // return to Lobby and Verdana.
  await demo.answerOne({ path: urls.camera, method: 'POST', parameter: 'position' }, refusal);
  await nameField.fill('Lobby');
  await list('Font').selectOptions('Impact');
  await button('Apply').click();
  await expect.element(alert).toHaveTextContent('Failed to apply the settings.');
  await button('OK').click();
  await expect.element(list('Font')).toHaveDisplayValue('Impact');
  await expect.poll(() => camera.name).toBe('Lobby');
  await button('Cancel').click();
  await expect.element(nameField).toHaveValue('Lobby');
  await expect.element(list('Font')).toHaveDisplayValue('Verdana');
});

test('a new name and text stay while the recorder still tells the old ones', async () => {
  // With this storing time the recorder accepts a change but goes on telling the old values for
  // the whole test.
  const { demo, camera, server } = await openTab('Reception', { storingTime: 60_000 });
  stopAging(); // else several old lists in a row would be believed
  const { name: former } = camera;
  await nameField.fill('Lobby');
  await list('Size').selectOptions('24');
  await button('Apply').click();
  await expect.element(button('Apply to Other Cameras…')).toBeEnabled();
  // Forgotten here, so that the request looked for below can't be one from before the change.
  await demo.forgetRequests();
  publish('serverLoaded', server.id, true); // the text is read again
  const system = getSystem(server.id);
  if (system) await listsOf(system).cameras.ask();
  // Once the last of the requests has ended, an old answer has had its chance to overwrite the
  // fields.
  await expect.poll(async () => (await demo.requests(urls.camera)).at(-1)?.endedAt).toBeDefined();
  const [listed] = await resultsOf<[Camera[]]>((callback) => server.getCameras(callback));
  // Shows that the recorder does still tell the former name. Otherwise the expectations after it
  // would prove nothing.
  expect(listed.find(({ id }) => id === camera.id)?.name).toBe(former);
  expect(camera.name).toBe('Lobby');
  await expect.element(nameField).toHaveValue('Lobby');
  await expect.element(list('Size')).toHaveDisplayValue('24');
});

test('a camera can be renamed although its text could not be read', async () => {
  const { demo, find, open, tab, changes } = await openTab('Workshop');
  tab.hide();
  // The first tab stays on the page, so its container is hidden too. Otherwise the locators would
  // find the fields and buttons of both tabs.
  tab.container.hidden = true;
  const camera = find('Reception');
  await demo.answer({ path: urls.camera, method: 'GET', camera: camera.id }, { status: 500 });
  await open(camera);
  await expect.element(alert).toHaveTextContent('The on-screen text could not be read.');
  await button('OK').click();
  await nameField.fill('Lobby');
  await button('Apply').click();
  // The name goes out alone and without another reading of the text, which would fail again.
  await expect.poll(changes).toEqual([{ id: `${camera.id}`, fields: { name: 'Lobby' } }]);
  await expect.element(button('Apply')).toBeDisabled();
  // There is nothing to hand on to others as long as no text was read, even though no edit is
  // pending.
  await expect.element(button('Apply to Other Cameras…')).toBeDisabled();
});

test('an edit is previewed at once, and stays while the tab is hidden and others change the same text', async () => {
  const { camera, server, tab } = await openTab('Reception');
  const shown = vi.fn();
  const ending = new AbortController();
  subscribe('showOsd', shown, ending.signal);
  await nameField.fill('Lobby');
  await list('Size').selectOptions('24');
  // The key of the preview panel, as previewKeyOf puts it together.
  const key = `${server.id}-${camera.id}-100`;
  // The last argument is false because the font is one that the lists offer.
  const expectPreview = () =>
    expect(shown).toHaveBeenLastCalledWith(key, 'Lobby', expect.objectContaining({ fontSize: 24 }), false);
  expectPreview();

  publish('modeChange', mode.live);
  tab.hide();
  const [, osd] = await answerOf<[unknown, CameraOsdInfo?]>((callback) => camera.config.getOsdInfo(callback));
  // Stands for somebody else's change: it goes past the tab, and touches the font, which the user
  // left alone, as well as the size, which the user has edited.
  const changed = Object.assign(new CameraOsdInfo(), osd, { font: 'Tahoma', fontSize: 8 });
  await answerOf((callback) => camera.config.setOsdInfo(callback, changed));
  shown.mockClear();
  tab.show();
  // Checked without waiting: the preview must have the edit as soon as the tab is shown, before
  // any new reading has come in.
  expectPreview();
  ending.abort();
  await expect.element(list('Font')).toHaveDisplayValue('Tahoma');
  // The font follows the news, the size stays with the user. Cancel then leads to 8, the size that
  // the other person set, and not to the one from the beginning.
  await expect.element(list('Size')).toHaveDisplayValue('24');
  await expect.element(nameField).toHaveValue('Lobby');
  await button('Cancel').click();
  await expect.element(list('Size')).toHaveDisplayValue('8');
  await expect.element(nameField).toHaveValue('Reception');
});

test('what somebody else changes of a text stays, and without knowing that, nothing is sent', async () => {
  const { demo, camera, tab, changes } = await openTab('Reception');
  // Matches the reading of the text, which Apply repeats before it sends anything.
  const path = { path: urls.camera, method: 'GET', camera: camera.id };
  await list('Size').selectOptions('24');
  await demo.answer(path, { status: 500 });
  await button('Apply').click();
  await expect.element(alert).toHaveTextContent('The on-screen text could not be read.');
  await button('OK').click();
  // Without the current text, a change could undo what others did, so the edit stays unsent.
  expect(await changes()).toEqual([]);
  // Without an answer of its own, the path gets the usual one again.
  await demo.answer(path);

  const [, osd] = await answerOf<[unknown, CameraOsdInfo?]>((callback) => camera.config.getOsdInfo(callback));
  const changed = Object.assign(new CameraOsdInfo(), osd, { font: 'Tahoma' });
  await answerOf((callback) => camera.config.setOsdInfo(callback, changed));
  await button('Apply').click();
  // The first change is the one made past the tab, the second comes from Apply. The size was put
  // on top of Tahoma instead of bringing the old font back.
  await expect
    .poll(changes)
    .toMatchObject([{ fields: { fontName: 'Tahoma' } }, { fields: { fontSize: 24 } }]);
  await expect.element(list('Font')).toHaveDisplayValue('Tahoma');

  // The user leaves while the system is slow.
  await list('Size').selectOptions('8');
  // Holds the reading that comes before the change, so the tab is hidden while nothing has been
  // sent yet. The change must still follow after the release.
  await demo.hold(path);
  await button('Apply').click();
  publish('modeChange', mode.live);
  tab.hide();
  await demo.release(path);
  await expect.poll(changes).toMatchObject([{}, {}, { fields: { fontSize: 8 } }]);
});

test('others get the text from the dialog of the tab that was asked, which keeps what is ticked until all have it', async () => {
  const { demo, find, open, tab, changes } = await openTab('Workshop');
  tab.hide();
  tab.container.hidden = true;
  const shown = await open(find('Reception'));
  await button('Apply to Other Cameras…').click();
  const dialog = page.getByRole('dialog', { name: 'Apply to Other Cameras' });
  const box = (name: string) => dialog.getByRole('checkbox', { name, exact: true });
  const apply = dialog.getByRole('button', { name: 'Apply' });
  // Both tabs have a dialog of their own on the page, and just one of them may open.
  expect(document.querySelectorAll('.applyToDialog:not([hidden])')).toHaveLength(1);
  await expect.element(page.getByText('18 of 18 selected')).toBeVisible();
  // Every camera is ticked at first, so this unticks them all, and Apply has nobody left to send
  // to.
  await box('All').click();
  await expect.element(apply).toBeDisabled();
  for (const name of ['Aisle 3', 'Roof', 'Workshop']) await box(name).click();
  // Even Roof doesn't match both words, so all three ticked cameras are out of sight and the
  // question below counts 3. Hiding and showing the tab must not lose the ticks.
  await dialog.getByPlaceholder('Filter').fill('roof stair');
  shown.hide();
  shown.show();
  await expect.element(page.getByText('3 of 18 selected')).toBeVisible();

  const change = (name: string) => ({ path: urls.camera, method: 'POST', camera: find(name).id });
  const refusal = { body: { success: false, errorText: 'The camera is busy.' } };
  for (const name of ['Aisle 3', 'Roof']) await demo.answer(change(name), refusal);
  // Two cameras refuse at once, while the third is held, which leaves time to see that the dialog
  // is locked during the sending.
  await demo.hold(change('Workshop'));
  await apply.click();
  await expect.element(alert).toHaveTextContent('The filter hides 3 of the selected cameras.');
  await button('Yes').click();
  expect(apply.element().closest('[inert]')).not.toBeNull();
  await demo.release(change('Workshop'));
  // One message names both cameras and gives their common reason once.
  const failure = 'Failed to apply the settings. Aisle 3 Roof The camera is busy.';
  await expect.element(alert).toHaveTextContent(failure);
  await button('OK').click();
  await expect.element(alert).not.toBeInTheDocument();
  const fields = { position: 8, fontName: 'Georgia', fontSize: 12 };
  expect(await changes()).toMatchObject([{ id: `${find('Workshop').id}`, fields }]);

  // Workshop has the text and is no longer ticked, so a second Apply goes to the two that refused
  // it.
  await expect.element(page.getByText('2 of 18 selected')).toBeVisible();
  for (const name of ['Aisle 3', 'Roof']) await demo.answer(change(name));
  // An empty filter hides nobody, so no question comes this time.
  await dialog.getByPlaceholder('Filter').fill('');
  await apply.click();
  await expect.element(dialog).not.toBeInTheDocument();
  // The first change is that of Workshop from the round before. Both sides are sorted because the
  // order in which the cameras are served doesn't matter here.
  const ids = (await changes()).slice(1).map(({ id }) => id);
  expect(ids.sort()).toEqual([`${find('Aisle 3').id}`, `${find('Roof').id}`].sort());
});

test('whoever filters for a few cameras is asked before those out of sight get the text, but only if they are ticked', async () => {
  const { find, changes } = await openTab('Reception');
  await button('Apply to Other Cameras…').click();
  const dialog = page.getByRole('dialog', { name: 'Apply to Other Cameras' });
  const box = (name: string) => dialog.getByRole('checkbox', { name, exact: true });
  const apply = dialog.getByRole('button', { name: 'Apply' });
  const isLocked = () => list('Size').element().closest('[inert]') !== null;
  expect(isLocked()).toBe(true); // another text would stand there than the others get
  await dialog.getByPlaceholder('Filter').fill('workshop');
  await apply.click();
  await expect.element(alert).toHaveTextContent('The filter hides 17 of the selected cameras.');
  // No leaves the dialog open with its selection as it was, and nothing is sent.
  await button('No').click();
  await expect.element(page.getByText('18 of 18 selected')).toBeVisible();
  expect(await changes()).toEqual([]);

  // The box reaches the cameras that the filter hides as well. Afterwards Workshop alone is
  // ticked, and as it is in sight, Apply asks nothing.
  await box('All').click();
  await box('Workshop').click();
  await apply.click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect((await changes()).map(({ id }) => id)).toEqual([`${find('Workshop').id}`]);
  expect(isLocked()).toBe(false);
});

test('the dialog sends only to cameras that are there, and a failure after it was closed leaves nothing unsaved', async () => {
  const { demo, find } = await openTab('Reception');
  const dialog = page.getByRole('dialog', { name: 'Apply to Other Cameras' });
  const apply = dialog.getByRole('button', { name: 'Apply' });
  const openDialog = async (...names: readonly string[]) => {
    await button('Apply to Other Cameras…').click();
    // The dialog opens with all cameras ticked, so they are cleared before the wanted ones are
    // ticked.
    await dialog.getByRole('checkbox', { name: 'All', exact: true }).click();
    for (const name of names) await dialog.getByRole('checkbox', { name, exact: true }).click();
  };
  await openDialog('Roof', 'Workshop');
  // The camera goes away after it was ticked. It must be left out at the moment of sending, not
  // just when the list is drawn.
  find('Roof').disabled = true;
  await apply.click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect((await demo.changes()).map(({ id }) => id)).toEqual([`${find('Workshop').id}`]);

  await openDialog('Aisle 3');
  find('Aisle 3').disabled = true;
  await apply.click();
  await expect.element(apply).toBeDisabled(); // there is nobody to send it to
  await dialog.getByRole('button', { name: 'Cancel' }).click();

  await openDialog('Workshop', 'Car Park West');
  const change = (name: string) => ({ path: urls.camera, method: 'POST', camera: find(name).id });
  await demo.answer(change('Workshop'), { status: 500 });
  // Keeps the sending under way while Escape closes the dialog. The failure of Workshop has to be
  // told even so.
  await demo.hold(change('Car Park West'));
  await apply.click();
  await userEvent.keyboard('{Escape}');
  await expect.element(dialog).not.toBeInTheDocument();
  await demo.release(change('Car Park West'));
  await expect.element(alert).toHaveTextContent('Failed to apply the settings.');
  await button('OK').click();
  // A closed dialog can't be saved any more, so it must not count as a form with unsaved changes.
  expect(unsavedForms.size).toBe(0);
});

test('the dialog sends to a few cameras at a time, and to no more after a silence or a log-out', async () => {
  const { demo, server } = await openTab('Reception');
  const dialog = page.getByRole('dialog', { name: 'Apply to Other Cameras' });
  const apply = dialog.getByRole('button', { name: 'Apply' });
  const change = { path: urls.camera, method: 'POST' } as const;
  const countSent = async () =>
    (await demo.requests(urls.camera)).filter(({ method }) => method === 'POST').length;
  const { requestTimeout } = config;
  // The configuration is shared by all tests of this file, so the timeout is put back even if this
  // one fails.
  onTestFinished(() => {
    config.requestTimeout = requestTimeout;
  });
  await demo.forgetRequests();
  // With no answer to any change, the number of requests sent is the number that the dialog allows
  // at a time.
  await demo.hold(change);
  await button('Apply to Other Cameras…').click();
  // Short enough for the held requests to run into it, which is the silence meant here.
  config.requestTimeout = 500;
  await apply.click();
  await expect.element(dialog).toHaveTextContent('Done: 0 of 18');
  await expect.element(alert).toHaveTextContent('Nothing was sent to the others. They are still selected.');
  await button('OK').click();
  await expect.element(dialog).toHaveTextContent('18 of 18 selected');
  // Two were sent, and after their timeout none of the other 16 got a request.
  expect(await countSent()).toBe(2);

  // The usual timeout is back, so that the next two requests are still waiting when the log-out
  // comes.
  config.requestTimeout = requestTimeout;
  await apply.click();
  await expect.poll(countSent).toBe(4);
  const system = getSystem(server.id);
  if (system) logOut(system);
  // The answers arrive after the log-out. They must not set off the next two requests, so the
  // count stays at 4.
  await demo.release(change);
  await expect.element(dialog).not.toBeInTheDocument();
  expect(await countSent()).toBe(4);
});

test('a change that finds its log-in ended has another one begin', async () => {
  const { demo, first: system } = await startDemoSystems({ recorders: ['northGate'] });
  const { server } = system;
  await logIn(system, { by: 'password', username: 'admin', password: 'gate' });
  await openPage('tabSystemCameraSettingsDisplay', system, [server.id, system.cameras[0]]);
  await button('Apply to Other Cameras…').click();
  const dialog = page.getByRole('dialog', { name: 'Apply to Other Cameras' });
  const { sessionId } = server;
  // Ends the session at the recorder alone. The page learns of it from the answer to its next
  // request.
  await demo.endSession(sessionId);
  await dialog.getByRole('button', { name: 'Apply' }).click();
  await expect.element(alert).toHaveTextContent('Failed to apply the settings.');
  // `loaded` may still be true from the first log-in, so the session id has to differ as well.
  await expect.poll(() => system.loaded && server.sessionId !== sessionId).toBe(true);
});
