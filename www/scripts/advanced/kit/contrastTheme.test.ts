/** Contrast themes leave a page neither grounds nor shadows. */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { coloursAtEdge } from '../../../../test/browser/coloursAtEdge';
import { photograph } from '../../../../test/browser/photograph';
import { playContrastTheme } from '../../../../test/browser/playContrastTheme';
import { openMenu } from './menu/openMenu';
import { openModal } from './modal/openModal';

beforeEach(playContrastTheme);

// Each row opens its element through a function, since the table is built before `beforeEach` has
// run and the theme is in force.
test.each([
  { role: 'dialog', open: () => openModal({ title: 'Columns', content: document.createElement('p') }) },
  {
    role: 'menu',
    open: () => {
      const over = new AbortController();
      // Runs whether the test passes or fails, so the menu's signal is aborted in either case.
      onTestFinished(() => over.abort());
      openMenu([{ text: 'Zoom', onChoose() {} }], { x: 50, y: 50 }, {}, over.signal);
    },
  },
])('a $role has a frame', async ({ role, open }) => {
  open();
  // Polls, as the edge may not be painted in its final colours at once.
  await expect.poll(() => coloursAtEdge(page.getByRole(role).element())).toHaveLength(2);
});

test('what is chosen looks otherwise once it has the focus', async () => {
  const button = document.createElement('button');
  button.ariaPressed = 'true';
  button.textContent = 'Live';
  document.body.append(button);
  onTestFinished(() => button.remove());
  const before = await photograph(button);
  await userEvent.tab();
  // Makes sure that the focus did arrive, or the comparison of the two pictures would say nothing
  // about it.
  expect(button).toHaveFocus();
  expect(await photograph(button)).not.toEqual(before);
});
