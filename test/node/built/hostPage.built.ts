/**
 * Does with what was built for host pages what they do, and walks through the web service's own small pages. By itself, the
 * browser client polls its video; a host page can have it pushed.
 */
import { expect, onTestFinished, test } from 'vitest';
import { startHostPage } from '../../../demo/hostPage/startHostPage';
import { writeCameraAddress } from '../../../www/scripts/advanced/address/writeAddress';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { seeMotion } from '../seeMotion';
import { openAfresh, PATIENCE, panel, seeMoving, serveClient } from './browserClient';
import { checkAccessibility } from './checkAccessibility';
import { connectSocket } from './connectSocket';

/**
 * It goes into the page's address and into both expected topics, so the panels and the check at
 * the end speak of the same recorder.
 */
const TEST_ROOM = '20';

// Motion is seen once before the socket is connected and once after. Since polled pictures move
// too, only the topics at the demo's broker tell that video is pushed.
test('panels show pushed video: H.264 where the browser decodes it, and else JPEG', async () => {
  const { demo, address } = await serveClient({ recorders: ['testRoom'], version: '9.5.0.0' });
  const cameras = `${address}#${writeCameraAddress(TEST_ROOM, [1, 2])}`;
  const page = await openAfresh(cameras, { viewport: { width: 1440, height: 900 } });
  const panels = [panel(page, 1, 'Camera 1'), panel(page, 2, 'Camera 2')];
  await seeMoving(...panels);
  await connectSocket(page, address);

  await seeMoving(...panels);
  // Topics of all sockets come in one flat list, sorted because their order doesn't matter here.
  // Duplicates stay, so a second subscription to the same video would fail the comparison.
  const listVideo = () =>
    demo
      .brokerSockets()
      .flatMap(({ subscriptions }) => subscriptions.map(({ topic }) => topic))
      .filter((topic) => topic.startsWith('video'))
      .sort();
  await expect.poll(listVideo, PATIENCE).toEqual([`videoH264.1.${TEST_ROOM}`, `videoJPEG.2.${TEST_ROOM}`]);
});

test('another product shows live and recorded video in its own page, and turns a camera there', async () => {
  const { demo } = await serveClient({ recorders: ['testRoom', 'depot'] });
  const hostPage = await startHostPage(demo.url);
  // Registered right after the start, so the host page is stopped even when a later expectation
  // fails.
  onTestFinished(() => hostPage.stop());
  const page = await openAfresh(hostPage.url, { viewport: { width: 1280, height: 800 } });
  // A locator looks its element up anew at each use, so this one still serves after the login to
  // another system.
  const video = page.frameLocator('iframe').locator('canvas');
  // As text, equal screenshots are equal values, while two buffers are never the same object.
  const seeVideo = () => seeMotion(async () => (await video.screenshot(PATIENCE)).toString('base64'));
  await seeVideo();
  await checkAccessibility(page);
  await page.getByRole('button', { name: 'Play recording' }).click();
  // Live video moves as well, so the open search is what shows that the next motion belongs to a
  // recording.
  await expect.poll(() => demo.openSearches().search, PATIENCE).toBe(1);
  await seeVideo();

  await page.getByLabel('System').selectOption('Harbour Depot');
  await page.getByLabel('Username').fill('admin');
  await page.getByLabel('Password').fill('harbour');
  await page.getByRole('button', { name: 'Log in' }).click();
  await page.getByLabel('Password').waitFor({ state: 'hidden' });
  await video.waitFor(PATIENCE);
  await page.getByRole('button', { name: 'Container Yard' }).click();
  await page.getByLabel('Preset').selectOption('Weighbridge', PATIENCE);
  // The array must match in length: exactly one command, of the kind `preset`. Its other
  // properties are left open.
  await expect.poll(() => demo.ptzCommands(), PATIENCE).toMatchObject([{ kind: 'preset' }]);

  // Leaving the page unloads the frame with it. The demo may learn of that a little later, hence
  // the polling until both counts are zero.
  await page.goto('about:blank');
  await expect.poll(() => [demo.openSearches().search, demo.openSessions(2)], PATIENCE).toEqual([0, 0]);
});

test('two widgets of a page with a strict policy and its own `Request` show video, whatever fails once', async () => {
  const { demo } = await serveClient({ recorders: ['northGate', 'warehouse'] });
  const hostPage = await startHostPage(demo.url);
  onTestFinished(() => hostPage.stop());
  // Set before the page opens, so that its first request for the list can already meet the empty
  // answer.
  demo.answerOne(urls.getServerList, { lists: 'empty' });
  const page = await openAfresh(`${hostPage.url}widgets.html`, { viewport: { width: 1280, height: 800 } });
  const logIn = async () => {
    await page.getByLabel('Username').fill('operator');
    // The umlaut, the space and the `&` get through only if the password is encoded properly; a
    // bare `&` would end the field in a form's body.
    await page.getByLabel('Password').fill('pä ss&1');
    await page.getByRole('button', { name: 'Log in' }).click();
  };
  await logIn();

  const widgets = ['North Gate', 'Warehouse'].map((name) =>
    page.getByRole('region', { name }).locator('img'),
  );
  const seeAll = async () => {
    for (const picture of widgets)
      await seeMotion(async () => (await picture.screenshot(PATIENCE)).toString('base64'));
  };
  await seeAll();
  // The empty query shows that name and password don't travel in the address.
  expect(demo.requests(urls.login)[0]).toMatchObject({ method: 'POST', query: [] });
  // Without this, the pictures fetched so far would already satisfy the count below.
  demo.forgetRequests();
  // One bad answer for each of the two recorders: with more than two requests, at least one was
  // made beyond these, and then both widgets must move again.
  for (const recorder of [1, 12]) demo.answerOne({ path: urls.video, recorder }, { body: 'no picture' });
  await expect.poll(() => demo.requests(urls.video).length, PATIENCE).toBeGreaterThan(2);
  await seeAll();

  demo.endSessions(); // as a restart does
  await logIn();
  await seeAll();
});

test('the web service leads from its front page to a camera and to both clients, and to its settings', async () => {
  const { demo } = await serveClient({ recorders: ['warehouse'] });
  const page = await openAfresh(demo.url, { viewport: { width: 1024, height: 768 } });
  // Names match by substring unless `exact` is set, so a longer heading that contains the name
  // would do as well.
  const heading = (name: string) => page.getByRole('heading', { name, exact: true });
  await checkAccessibility(page);
  await page.getByRole('button', { name: 'Log in' }).click();
  await page.getByRole('img', { name: 'Front door' }).waitFor(PATIENCE);
  await checkAccessibility(page);
  await page.getByRole('button', { name: 'Log out' }).click();

  await page.getByRole('link', { name: 'Brinmoor Mobile' }).click();
  // Either may show, and there may be several text boxes; `first` keeps the strict locator from
  // failing on more than one match.
  await page
    .getByRole('button', { name: 'Try the demo' })
    .or(page.getByRole('textbox'))
    .first()
    .waitFor(PATIENCE);
  await page.goto(demo.url);
  await page.getByRole('link', { name: 'Tandrel Web Client' }).click();
  await page.getByRole('button', { name: 'Connect All', exact: true }).waitFor(PATIENCE);

  await page.goto(demo.url + urls.service);
  await checkAccessibility(page);
  await page.getByLabel('Username').fill('admin');
  await page.getByLabel('Password').fill('service');
  await page.getByRole('button', { name: 'Log in' }).click();
  await heading('Warehouse').waitFor(PATIENCE);
  await checkAccessibility(page);
});
