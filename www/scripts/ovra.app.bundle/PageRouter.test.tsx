/*
 * Drives the router through `ApplicationActions.changePage` and looks at what the document then
 * holds: which pages are mounted, visible or inert, and where the focus is. Most tests load the
 * real pages; where loading has to be slow, to fail or to give a special page, `watchLoading`
 * replaces the `item` function of an entry in `PageMap`. Pages arrive asynchronously, so
 * `findPage` has to be awaited before anything is said of one.
 */
import { StrictMode } from 'react';
import { flushSync } from 'react-dom';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from '../../../test/browser/render';
import ApplicationActions from './actions/ApplicationActions';
import { Dialog } from './common/components/Dialog';
import { Input } from './common/inputs/Input';
import { type PageType, PageTypes } from './libs/PageTypes';
import { PageRouter } from './PageRouter';
import { type PageEntry, PageMap } from './pages/PageMap';

const { live, layouts, cameras, configuration, searchSelection, serverAdd, systemAlerts, other } = PageTypes;
const goTo = (pageId: PageType) => flushSync(() => ApplicationActions.changePage(pageId));
const mount = () =>
  render(
    <StrictMode>
      <PageRouter />
    </StrictMode>,
  );

/** Waits for the page with this title, be it hidden, and gives the title's element. */
async function findPage(title: string): Promise<Element> {
  const heading = page.getByText(title, { exact: true });
  await expect.element(heading).toBeInTheDocument();
  return heading.element();
}

/** A page that has been loaded is kept for the whole run: each test takes one of its own. */
const watchLoading = (pageId: PageType) => vi.spyOn(PageMap[pageId] as PageEntry, 'item');

beforeEach(() => ApplicationActions.resetAllData());

test('the layouts page covers the live page, and neither is made anew by going back and forth', async () => {
  goTo(live);
  mount();
  const livePage = await findPage('Live');
  goTo(layouts);
  const layoutsPage = await findPage('Layouts');
  // The live page stays mounted beneath but can't be used, while the layouts page is what a tap
  // near the lower edge would hit.
  expect(livePage.closest('[inert]')).not.toBe(null);
  expect(
    document.elementFromPoint(innerWidth / 2, innerHeight - 1)?.closest('[class*="layouts"]'),
  ).toContainElement(layoutsPage as HTMLElement);

  goTo(live);
  expect(layoutsPage).not.toBeVisible();
  expect(livePage).toBeVisible();
  expect(livePage.closest('[inert]')).toBe(null);

  goTo(cameras);
  await findPage('Cameras');
  // Any page but layouts takes the place of the live page, which is removed. The layouts page is
  // merely hidden.
  expect([livePage.isConnected, layoutsPage.isConnected]).toEqual([false, true]);
});

/**
 * The field that asks for the focus comes second, so neither the title nor the first field can
 * pass for it.
 */
const FormPage = () => (
  <main>
    <h1>Form</h1>
    <Input type="text" label="Name" />
    <Input type="text" label="Address" autoFocus />
  </main>
);

test('the focus goes to the title of each new page, or to the field that asks for it', async () => {
  watchLoading(serverAdd).mockResolvedValue(FormPage);
  goTo(cameras);
  mount();
  for (const [pageId, title] of [
    [live, 'Live'],
    [layouts, 'Layouts'],
    [live, 'Live'],
  ] as const) {
    goTo(pageId);
    await expect.element(page.getByText(title, { exact: true })).toHaveFocus();
  }
  goTo(serverAdd);
  await expect.element(page.getByLabelText('Address')).toHaveFocus();
});

test('a page that comes beneath a dialog gets the focus after it', async () => {
  goTo(live);
  mount();
  await findPage('Live');
  const { redraw } = render(<Dialog />);
  goTo(cameras);
  const title = await findPage('Cameras');
  expect(page.getByRole('dialog')).toHaveFocus();
  // The dialog held the focus while the page arrived. Once it has gone, the title gets the focus
  // without another change of page.
  redraw(null);
  await expect.poll(() => document.activeElement).toBe(title);
});

test('an id without a page shows nothing', async () => {
  goTo(live);
  const { container } = mount();
  await findPage('Live');
  goTo(other);
  expect(container).toBeEmptyDOMElement();
});

test('the page before stays while the next one loads, which is dropped if the user has gone on', async () => {
  // The promise runs its function at once, so `arrive` is the real one before anybody calls it.
  let arrive = () => {};
  const loading = new Promise<() => string>((resolve) => {
    arrive = () => resolve(() => 'Too late');
  });
  watchLoading(searchSelection).mockReturnValue(loading);
  goTo(live);
  mount();
  const livePage = await findPage('Live');

  goTo(searchSelection);
  expect(livePage).toBeVisible();
  goTo(cameras);
  arrive();
  await loading;
  expect(await findPage('Cameras')).toBeVisible();
});

const fail = () => {
  throw new Error('Broken');
};

// In the first case the loading itself rejects; in the second it succeeds, but the component
// throws when drawn. With the real `item` back, the first page is loaded afresh and appears, while
// the second was kept as loaded and fails again.
test.each([
  { what: 'cannot be loaded', pageId: configuration, item: async () => fail(), again: 'Configuration' },
  {
    what: 'fails while drawing',
    pageId: systemAlerts,
    item: async () => fail,
    again: 'Something went wrong.',
  },
])('a page that $what says so, and takes no other page along', async ({ pageId, item, again }) => {
  // React reports errors that a boundary catches on the console, too.
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => quiet.mockRestore());
  const loading = watchLoading(pageId).mockImplementation(item);
  goTo(pageId);
  mount();
  await findPage('Something went wrong.');

  goTo(live);
  await findPage('Live');
  loading.mockRestore();
  goTo(pageId);
  await findPage(again);
});
