/** Takes the built clients past a proxy that stands before the web service. */
import { expect, onTestFinished, test } from 'vitest';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { seeMotion } from '../seeMotion';
import { enableRecorders } from './addDemo';
import {
  connectAll,
  dialog,
  logIn,
  PATIENCE,
  panel,
  row,
  seeConnected,
  seeMoving,
  serveClient,
} from './browserClient';
import { build } from './build';
import { button, enterAddress, OPERATOR, openPage, title } from './user';

test('an operator watches on once a proxy lets them through again, and no log-in was sent to it', async () => {
  // Two recorders mean two sessions, of which only that of North Gate is opened with a name and a
  // password here.
  const { demo, address } = await serveClient({ recorders: ['northGate', 'oldMill'] });
  const page = await build.browser.newPage({ locale: 'en-US' }); // whose console tells of each refusal
  onTestFinished(() => page.close());
  await page.goto(address);
  await connectAll(page);
  await logIn(dialog(page, 'Log in to North Gate'), OPERATOR);
  for (const name of ['North Gate', 'Old Mill']) await seeConnected(page, name);
  await button(page, 'Live').click();
  await button(page, '4 panels').click();
  await row(page, 'Front door').dragTo(panel(page, 1));
  await row(page, 'Mill Race').first().dragTo(panel(page, 2)); // its microphone has the same name
  const panels = [panel(page, 1, 'Front door'), panel(page, 2, 'Mill Race')];
  await seeMoving(...panels);

  // What was sent so far includes the log-in typed above, so it is forgotten first. The refusals
  // are set up before the streams are cut: otherwise a stream might be back before the proxy
  // stands in the way.
  demo.forgetRequests();
  demo.answer('*', { status: 403, body: '<html><body>Not now</body></html>', isFromProxy: true });
  demo.disturbStreams('cut');
  // Both sessions are asked about, and again after the first refusals.
  await expect.poll(() => demo.requests(urls.login).length, PATIENCE).toBeGreaterThan(3);
  demo.release('*');
  await seeMoving(...panels);
  // The same address is also asked without a `POST`, which is what was counted above. Only a
  // `POST` would be a log-in. The list reaches from the first refusal until the pictures move
  // again.
  expect(demo.requests(urls.login).filter(({ method }) => method === 'POST')).toEqual([]);
});

test('whoever watches recordings behind a proxy that wants a log-in hears when that has ended, and gets the next one', async () => {
  const { demo } = await serveClient({
    recorders: ['testRoom'],
    road: { proxy: 'answers' },
  });
  const page = await build.browser.newPage({ locale: 'en-US' });
  onTestFinished(() => page.close());
  // The client is opened from the demo's own address, so its pages have to pass the proxy as well.
  // That is why "Log in" comes before the first page of the client.
  await page.goto(`${demo.url}index.html`);
  await button(page, 'Log in').click();
  await title(page, 'Get Started').waitFor();
  await button(page, 'Decline').click();
  await enterAddress(page, demo.url);
  await button(page, 'LOGIN').click();
  await title(page, 'Servers').waitFor();
  await enableRecorders(page, 3); // two of them hang
  await openPage(page, 'Search');
  await button(page, 'Select Cameras').click();
  await page.getByText('Camera 1', { exact: true }).click();
  await button(page, 'Apply').click();
  await button(page, 'Search').click();
  await button(page, 'Pause').waitFor();
  // Canvases with a role are left out, which leaves the picture. As a data URL it is plain text,
  // so two moments can be compared.
  const picture = page.locator('main canvas:not([role])');
  await seeMotion(() => picture.evaluate((canvas: { toDataURL(): string }) => canvas.toDataURL()));

  // Without its cookies the browser is a stranger to the proxy, as after a log-in that has run
  // out. This happens while a recording plays, so the client has to notice by itself, without a
  // click.
  await page.context().clearCookies();
  demo.setRoad({ proxy: 'redirects' });
  await page.getByText('Your log-in has ended.').waitFor(PATIENCE);
  await button(page, 'Yes').click();
  // The way ends where it began, at the log-in of the proxy.
  await button(page, 'Log in').waitFor();
});
