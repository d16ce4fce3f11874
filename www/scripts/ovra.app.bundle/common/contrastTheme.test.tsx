/** Contrast themes leave a page neither grounds nor shadows. */
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { coloursAtEdge } from '../../../../test/browser/coloursAtEdge';
import { playContrastTheme } from '../../../../test/browser/playContrastTheme';
import { render } from '../../../../test/browser/render';
import { ModalContainer } from '../modals/ModalContainer';
import { Dialog } from './components/Dialog';
import { SimpleMenu } from './components/menus/SimpleMenu';
import { Toggle } from './inputs/Toggle';

// The theme is set before a case draws anything.
beforeEach(playContrastTheme);

test.each([
  { what: 'a dialog', shown: <Dialog />, find: () => page.getByRole('dialog').element() },
  {
    what: 'a menu',
    shown: (
      <SimpleMenu>
        <div style={{ padding: 20 }} />
      </SimpleMenu>
    ),
    find: () => page.getByRole('menu').element(),
  },
  {
    what: 'the track of a switch',
    shown: <Toggle checked />,
    // The role sits on the outer element, so the frame is looked for on its first child.
    find: () => page.getByRole('switch').element().children[0],
  },
])('$what has a frame', async ({ shown, find }) => {
  render(
    <>
      {shown}
      <ModalContainer />
    </>,
  );
  // More than one colour at the edge counts as a frame. The body stands in if the switch has no
  // child.
  const hasFrame = async () => (await coloursAtEdge(find() ?? document.body)).length > 1;
  // Polled, because what is looked for may not be drawn yet. A query that throws is tried again.
  await expect.poll(hasFrame).toBe(true);
});
