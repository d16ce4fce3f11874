/*
 * Tests the list of licenses, the page with one text, and the functions that merge and sort the
 * list. Most page tests let a steerable web server answer in place of the web root, so that
 * replies can be delayed, refused or broken, while the iPhone test reads from the files of a faked
 * phone. Choices are made by taps or by setting the target license directly, and the results are
 * read from the DOM. Stores and filter text are reset before each test.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { Answer } from '../../../../../demo/steering';
import { type Demo, startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { render } from '../../../../../test/browser/render';
import ApplicationActions from '../../actions/ApplicationActions';
import LicensesPageActions from '../../actions/LicensesPageActions';
import { LicenseItem } from '../../libs/LicenseItem';
import ApplicationStore from '../../stores/ApplicationStore';
import { stateContainer } from '../../stores/container';
import { resetAllData } from '../../utils/storage/container';
import { LicensePage } from './LicensePage';
import { LicensesPage } from './LicensesPage';
import { addManifestToLicenses, sortLicenses } from './licenseList';

beforeEach(async () => {
  ApplicationActions.resetAllData();
  stateContainer.dispatch(resetAllData()); // the filter text
  await page.viewport(390, 844);
});

/** Lets a web server that can be steered answer for the web root. */
async function startWebRoot(): Promise<Demo> {
  const demo = await startDemo({ anyOrigin: true });
  // A base element makes relative addresses such as licenses/index.json lead to the demo server.
  // It is removed after the test, or later tests would still ask that server.
  const base = document.head.appendChild(document.createElement('base'));
  base.href = demo.url;
  onTestFinished(() => base.remove());
  return demo;
}

function open(content: React.ReactNode): void {
  const { container } = render(content);
  container.style.cssText = 'position: fixed; inset: 0';
}

const title = (name: string) => page.getByRole('heading', { name, exact: true });
const getRows = () => [...document.querySelectorAll('[data-row-name]')].map(({ textContent }) => textContent);

const one = new LicenseItem('licenses/one-LICENSE.txt', ['one']);
/**
 * Two libraries share this text, so its title joins both names with a comma.
 */
const two = new LicenseItem('licenses/two-LICENSE.txt', ['two', '@two/more']);

test('the list says that it has failed, and is there when it is opened again', async () => {
  const demo = await startWebRoot();
  await demo.answer('licenses/index.json', { status: 404 });
  // Holds the request back, so that the loading text can be seen before the 404 arrives.
  await demo.seizeOne('licenses/index.json');
  const { unmount } = render(<LicensesPage />);
  await expect.element(page.getByText('Loading…')).toBeVisible();
  // The request must have reached the server before it is released.
  await expect.poll(() => demo.requests('licenses/index.json')).toHaveLength(1);
  await demo.releaseOne('licenses/index.json');
  await expect.element(page.getByText('The list of modules could not be read.')).toBeVisible();
  // The list is taken down and opened anew below, which shows that a failure is not kept and the
  // file is asked for again.
  unmount();

  const entries = ['idb', 'Alpha', 'beta'].map((name) => ({
    path: `licenses/${name}.txt`,
    libs: [name, 'x'],
  }));
  await demo.answer('licenses/index.json', { body: entries });
  await demo.answer('licenses/Alpha.txt', { body: 'Be kind.' });
  open(<LicensesPage />);
  await expect.poll(getRows).toEqual(['idb, x', 'Alpha, x', 'beta, x']);
  await page.getByRole('button', { name: 'Sort' }).click();
  // Capitals don't count in the order, and 'idb' moves from first to last.
  await expect.poll(getRows).toEqual(['Alpha, x', 'beta, x', 'idb, x']);
  const filter = page.getByLabelText('Filter', { exact: true });
  await userEvent.fill(filter, 'nothing');
  await expect.element(page.getByText('No Available Modules')).toBeVisible();
  // The comma and the space are part of the search, so it has to run over the joined names and not
  // over single libraries.
  await userEvent.fill(filter, 'ALPHA, ');
  await expect.element(page.getByText('Displaying 1 of 3 modules.')).toBeVisible();

  await page.getByRole('button', { name: 'Alpha, x' }).click();
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe('license');
  open(<LicensePage />);
  await expect.element(title('Alpha, x')).toBeVisible();
  await expect.element(page.getByText('Be kind.')).toBeVisible();
});

test('a text is shown as it is, and never under the name of another library', async () => {
  const demo = await startWebRoot();
  // Tags, an entity, repeated spaces and line breaks would each change if the text were taken as
  // HTML or trimmed.
  const text = 'Copyright <b>one</b> &amp; others\n\n    All   rights.\n';
  await demo.answer(one.path, { body: text });
  await demo.answer(two.path, { body: 'The second text' });
  open(<LicensePage />);
  await expect.element(title('Open Source Module')).toBeVisible();

  // The answer for the second license is held until the first one is on show, so the replies
  // arrive in the wrong order.
  await demo.hold(two.path);
  LicensesPageActions.setTargetLicense(two);
  await expect.element(title('two, @two/more')).toBeVisible();
  await expect.poll(() => demo.requests(two.path)).toHaveLength(1);
  LicensesPageActions.setTargetLicense(one);
  await expect.poll(() => document.querySelector('pre')?.textContent).toBe(text);
  await demo.release(two.path);
  // Waits until the late answer has gone out. Only then does the next check tell whether it has
  // replaced the text.
  await expect.poll(async () => (await demo.requests(two.path))[0]?.endedAt).toBeDefined();
  expect(document.querySelector('pre')?.textContent).toBe(text);
  await expect.element(title('one')).toBeVisible();
});

// A start page sent with a good status still counts as a failure, as does a reply without content,
// whereas an empty text is accepted.
test.each<{ reply: string; answer: Answer; isText?: boolean }>([
  { reply: 'an empty text', answer: { body: '' }, isText: true },
  { reply: 'the start page', answer: { body: '<!DOCTYPE html><title>Start</title>' } },
  { reply: 'no content', answer: { status: 204 } },
  { reply: 'an unknown path', answer: { status: 404, body: 'Not found' } },
  { reply: 'no connection', answer: { fault: 'drop' } },
  { reply: 'silence', answer: { fault: 'silence' } },
])('$reply counts as a text: $isText', async ({ answer, isText = false }) => {
  if ('fault' in answer) shortenPatience();
  const demo = await startWebRoot();
  await demo.answer(one.path, answer);
  open(<LicensePage />);
  LicensesPageActions.setTargetLicense(one);
  const failure = page.getByText('An error occurred while retrieving the license.');
  // Looks at the text and the error message together. While the spinner shows, the pair is [false,
  // 0], which equals neither expected result, so the poll goes on.
  await expect
    .poll(() => [document.querySelector('pre') !== null, failure.elements().length])
    .toEqual(isText ? [true, 0] : [false, 1]);
});

/** Lets requests end after a hundredth of their time. */
function shortenPatience(): void {
  // The real setter is fetched before the spy takes its place, because the spy has to pass the
  // shortened value on to it. A timeout of 20000 milliseconds becomes 200.
  const { set } = Object.getOwnPropertyDescriptor(XMLHttpRequest.prototype, 'timeout') ?? {};
  const timeout = vi.spyOn(XMLHttpRequest.prototype, 'timeout', 'set');
  timeout.mockImplementation(function (this: XMLHttpRequest, milliseconds) {
    set?.call(this, milliseconds / 100);
  });
  onTestFinished(() => void timeout.mockRestore());
}

test('an iPhone reads the text through the phone', async () => {
  const phone = startFakePhone({ device: { platform: 'iOS' } });
  // Only the first license has a file on the phone, so the second one must end in the error. The ë
  // shows that the bytes are read as UTF-8.
  phone.files.set(`file:///application/www/${one.path}`, new Blob(['Be kind, Zoë.']));
  open(<LicensePage />);
  LicensesPageActions.setTargetLicense(one);
  await expect.element(page.getByText('Be kind, Zoë.')).toBeVisible();
  LicensesPageActions.setTargetLicense(two);
  await expect.element(page.getByText('An error occurred while retrieving the license.')).toBeVisible();
});

test('a library is listed where it is used, once, and in its order', () => {
  const notNeeded = vi.fn(() => false);
  const neverAsked = vi.fn(() => true);
  expect(new LicenseItem('x', ['x'], ['iOS']).active()).toBe(false);
  // The first condition says no, which settles the matter, so the second must not be called.
  expect(new LicenseItem('x', ['x'], ['browser'], [notNeeded, neverAsked]).active()).toBe(false);
  expect(neverAsked).not.toHaveBeenCalled();
  expect(one.active()).toBe(true);

  const base = [two, one];
  const merged = addManifestToLicenses({ '@two/more': 'elsewhere', One: 'licenses/One.txt' }, base);
  expect(merged.map(({ libs }) => libs[0])).toEqual(['two', 'one', 'One']);
  expect(base).toHaveLength(2);
  // Each order gets a copy, since sortLicenses rearranges the array it is given.
  const orders = (['normal', 'alphabetical', 'reverseAlphabetical'] as const).map((sort) =>
    sortLicenses([...merged], sort).map(({ libs }) => libs[0]),
  );
  // 'one' and 'One' have the same sort key, so they keep their given order in both directions, and
  // only 'two' changes sides.
  expect(orders).toEqual([
    ['two', 'one', 'One'],
    ['one', 'One', 'two'],
    ['two', 'one', 'One'],
  ]);
});
