/*
 * Plays short series of taps and input on the section and compares the name and the receiving
 * switch in the store afterwards. Each case lists its steps as functions, which one shared test
 * runs in turn.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { render } from '../../../../../test/browser/render';
import VideoPushActions from '../../actions/VideoPushActions';
import VideoPushStore from '../../stores/VideoPushStore';
import { VideoPushSection } from './VideoPushSection';

const button = (name: string) => page.getByRole('button', { name, exact: true });
const toggle = page.getByRole('switch', { name: 'Receive Display' });
const field = page.getByRole('textbox', { name: 'Display Name' });

/** The name, and whether this device receives. */
type Setting = readonly [name: string, isReceiving: boolean];
/**
 * A function and not a promise, so that listing a step in a case does not carry it out yet.
 */
type Step = () => Promise<unknown>;
const press =
  (name: string): Step =>
  () =>
    button(name).click();
const [openName, ok, cancel] = [press('Display Name'), press('OK'), press('Cancel')];
const flip: Step = () => toggle.click();
const pressEscape: Step = () => userEvent.keyboard('{Escape}');
const type =
  (text: string): Step =>
  () =>
    field.fill(text);

type Case = { what: string; steps: readonly Step[]; before?: Setting; after: Setting };

// A case without `before` starts with no name and not receiving. Cancel and Escape differ: from no
// name while receiving, Cancel ends the receiving and Escape leaves it on.
test.each<Case>([
  { what: 'to receive, and names the display', steps: [flip, type('Wall'), ok], after: ['Wall', true] },
  { what: 'to receive, and names nothing', steps: [flip, type('Wall'), cancel], after: ['', false] },
  { what: 'to receive under the known name', before: ['Wall', false], steps: [flip], after: ['Wall', true] },
  { what: 'to receive no more', before: ['', true], steps: [flip], after: ['', false] },
  {
    what: 'another name',
    before: ['Wall', false],
    steps: [openName, type('Door'), ok],
    after: ['Door', false],
  },
  { what: 'no name, and cancels', before: ['', true], steps: [openName, cancel], after: ['', false] },
  { what: 'no name, and looks away', before: ['', true], steps: [openName, pressEscape], after: ['', true] },
])('the user wants $what', async ({ steps, before: [name, isReceiving] = ['', false], after }) => {
  // Clears what an earlier case left, before the starting values are set and the section reads
  // them.
  forgetRun();
  VideoPushActions.setName(name);
  VideoPushActions.setReceivingEnabled(isReceiving);
  render(<VideoPushSection />);
  // One after the other, since a step may need the dialog that the one before has opened.
  for (const step of steps) await step();

  // Each series has to end with the dialog closed, also the ones that never open it.
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  expect([VideoPushStore.getName(), VideoPushStore.getReceivingEnabled()]).toEqual(after);
});
