/*
 * Draws the header of a list with counts set by the test, beside a line of text that stands for
 * the rows, and operates it as a user would. The filter text and the selection pass through the
 * shared stores, so what a control shows after an action has gone there and back; that is why the
 * stores are emptied before each test. The tests cover the wording of the count and the moment it
 * is announced, the focus of the filter field, and the names and choices of the menu.
 */
import { Locale } from '@brinmoor/localization';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { finger } from '../../../../../test/browser/finger';
import { render } from '../../../../../test/browser/render';
import ApplicationActions from '../../actions/ApplicationActions';
import UiStateActions from '../../actions/UiStateActions';
import { appFlux } from '../../libs/appFlux';
import { ListItems } from '../../libs/ListTypes';
import { ModalContainer } from '../../modals/ModalContainer';
import { stateContainer } from '../../stores/container';
import UiStateStore from '../../stores/UiStateStore';
import { resetAllData } from '../../utils/storage/container';
import { ListHeader } from './ListHeader';

beforeEach(() => {
  ApplicationActions.resetAllData();
  stateContainer.dispatch(resetAllData());
});

const TEXTS = {
  filteredContent: 'Displaying {0} of {1} doors.',
  totalContent: 'Displaying {0} doors.',
  totalContentSingle: 'Displaying {0} door.',
};
const draw = (displayed = 2, total = 2) => (
  <>
    <ListHeader
      id="doors"
      displayed={displayed}
      total={total}
      texts={TEXTS}
      selections={[ListItems.all, ListItems.recent, { key: 'gate', display: 'North Gate' }]}
    />
    <p>Rows</p>
    <ModalContainer />
  </>
);

test('a recorder keeps its name in a language that has that word, too', async () => {
  KZ.setLocale(new Locale('de', [{ texts: new Map([['Live', 'Aktuell']]) }]));
  onTestFinished(() => KZ.setLocale(undefined));
  // A `display` with `given` is shown as it is, while that of `ListItems.live` is looked up among
  // the texts. The same word therefore appears once as `Live` and once as `Aktuell`.
  const selections = [{ key: 'gate', display: { given: 'Live' } }, ListItems.live];
  render(
    <>
      <ListHeader id="doors" displayed={2} total={2} texts={TEXTS} selections={selections} />
      <ModalContainer />
    </>,
  );
  await page.getByRole('button', { name: 'Viewing: Live' }).click();
  const choices = page.getByRole('menuitemradio');
  await expect.element(choices.first()).toHaveTextContent('Live');
  await expect.element(choices.last()).toHaveTextContent('Aktuell');
});

const field = page.getByRole('textbox', { name: 'Filter' });

test('the filter text is kept as it is typed, and a tap on the rows puts the keyboard away', async () => {
  render(draw());
  await field.fill(' Gate.*');
  await expect.element(field).toHaveValue(' Gate.*');
  await finger.tap(page.getByText('Rows').element());
  await expect.element(field).not.toHaveFocus();

  const clear = page.getByRole('button', { name: 'Clear filter' });
  (clear.element() as HTMLElement).focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(field).toHaveValue('');
  // The button goes away with the text that it clears, so the focus has to move to the field, or a
  // keyboard user would lose it.
  await expect.element(field).toHaveFocus();
  await expect.element(clear).not.toBeInTheDocument();
});

test.each([
  { displayed: 2, total: 5, text: 'Displaying 2 of 5 doors.' },
  { displayed: 5, total: 5, text: 'Displaying 5 doors.' },
  { displayed: 1, total: 1, text: 'Displaying 1 door.' },
  { displayed: 0, total: 1, text: 'Displaying 0 of 1 doors.' },
  { displayed: 0, total: 0, text: 'Displaying 0 doors.' },
])('of $total rows, $displayed are counted as "$text"', ({ displayed, total, text }) => {
  // The first text is used whenever the two numbers differ, so 0 of 1 gets it too. The singular is
  // left for one row out of one.
  render(draw(displayed, total));
  expect(page.getByRole('status').element().textContent).toBe(text);
});

test('a screen reader hears the count once typing rests', async () => {
  const { redraw } = render(draw(5, 5));
  const count = page.getByRole('status').element();
  const heard: (string | null)[] = [];
  const observer = new MutationObserver((changes) => {
    const added = changes.flatMap(({ addedNodes }) => [...addedNodes]);
    // While the count is busy, its text changes inside the same span. When typing rests, a new
    // span arrives and `aria-busy` is false again, and only nodes added in that state are noted.
    if (count.ariaBusy === 'false') heard.push(...added.map(({ textContent }) => textContent));
  });
  observer.observe(count, { subtree: true, childList: true });
  onTestFinished(() => observer.disconnect());
  // The second change follows before the pause of 1000 milliseconds is over and clears the timer
  // of the first, so the count of 4 is never announced.
  redraw(draw(4, 5));
  redraw(draw(3, 5));
  await expect.poll(() => heard).toEqual(['Displaying 3 of 5 doors.']);
});

test('the menu names the selection that is in force, and tells only of another choice', async () => {
  const phone = startFakePhone();
  const onSelection = vi.fn();
  appFlux.listenTo(UiStateActions.setListSelection, ({ selected }) => onSelection(selected));
  render(draw());
  const menu = (name: string) => page.getByRole('button', { name: `Viewing: ${name}` });
  const choose = async (name: string) => {
    await page.getByRole('button', { name: 'Viewing' }).click();
    await page.getByRole('menuitemradio', { name }).click();
    // The menu has to be gone before the next step, which may open it again.
    await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
  };

  await choose('All');
  // `All` is in force from the start, so choosing it changes nothing and sends no action.
  expect(onSelection).not.toHaveBeenCalled();
  await choose('North Gate');
  await expect.element(menu('North Gate')).toBeVisible();
  // No entry has this key, so the menu names `All` although the store holds another value.
  // Choosing `All` is then a real change and sends an action.
  UiStateActions.setListSelection({ id: 'doors', selected: 'a recorder that is off' });
  await expect.element(menu('All')).toBeVisible();
  await choose('All');
  expect(UiStateStore.getListSelection('doors')).toBe('all');

  await menu('All').click();
  await expect.element(page.getByRole('menu')).toBeVisible();
  await phone.pressBack();
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
  expect(onSelection.mock.calls.flat()).toEqual(['gate', 'a recorder that is off', 'all']);
});
