/*
 * Drives three page dialogs in a real browser through bus messages, keys and presses, and checks
 * their order, their announcements, their place and their size. The dialogs are created once and
 * shared by all tests, while `heard` collects what they announce. Before each test all of them are
 * hidden and `heard` is emptied, but where a dialog was moved to and how wide it was made carries
 * over.
 */
import { html, render } from 'lit-html';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { publish, subscribe } from '../core/bus';
import { Dialog, dialogTitle } from './Dialog';

const names = ['ptzControlsDialog', 'softTriggersDialog', 'applyToDialog'] as const;
const heard: string[] = [];
const nodes = new Map<string, HTMLElement>();

const nodeOf = (name: string) => nodes.get(name) ?? document.body;
const shown = () => names.filter((name) => nodeOf(name).checkVisibility());
const levels = () => names.map((name) => nodeOf(name).style.zIndex);

// Page dialogs last as long as their page.
beforeAll(async () => {
  await page.viewport(1000, 700);
  for (const name of names) {
    const node = document.createElement('div');
    node.className = 'pageDialog';
    node.style.width = '400px';
    document.body.append(node);
    // The title has to be there before the `Dialog` is created: the constructor looks for it once,
    // and without it would take the whole element as the handle and set no label.
    render(html`${dialogTitle('toggle_on', name)}<p>Content of ${name}</p>`, node);
    new Dialog({ node, name, leastSize: { width: 275, height: 120 } });
    nodes.set(name, node);
  }
  subscribe('dialogShown', (name) => heard.push(`shown ${name}`));
  subscribe('dialogHidden', (name) => heard.push(`hidden ${name}`));
});

beforeEach(() => {
  for (const name of names) publish('hideDialog', name);
  // Comes after the hiding, since a dialog left open by the test before announces that it is
  // hidden.
  heard.length = 0;
});

test('the one that was shown or pressed last lies on top, and Escape closes it', async () => {
  for (const name of names) publish('showDialog', name);
  // The front of the stack gets 25 + 3 - 0 = 28, and the one shown first, at index 2, gets 26.
  expect(levels()).toEqual(['26', '27', '28']);

  // With the middle one gone from the stack, Escape closes the third, which is in front, and the
  // first stays.
  publish('hideDialog', names[1]);
  await userEvent.keyboard('{Escape}');
  expect(shown()).toEqual([names[0]]);

  publish('showDialog', names[1]);
  nodeOf(names[1]).style.left = '0px';
  // The click lands near the right edge of the first dialog, which the second, moved to the left,
  // must not cover.
  await page.getByText(`Content of ${names[0]}`).click({ position: { x: 390, y: 5 } });
  // Two are shown, so the pressed one gets 25 + 2 - 0 = 27 and the other 26. The third is left out
  // because a hidden dialog keeps its old level.
  expect(levels().slice(0, 2)).toEqual(['27', '26']);
  await userEvent.keyboard('{Escape}');
  expect(shown()).toEqual([names[1]]);
});

test('each change is announced once, also when the dialog is closed by its own control', async () => {
  // It is hidden already, so this must announce nothing, and neither must the second of the two
  // showings below.
  publish('hideDialog', names[0]);
  publish('showDialog', names[0]);
  publish('showDialog', names[0]);
  await page.getByRole('button', { name: 'Close' }).click();

  expect(heard).toEqual([`shown ${names[0]}`, `hidden ${names[0]}`]);
});

test('one that is hidden as soon as it is shown is not what Escape closes', async () => {
  publish('showDialog', names[1]);
  const over = new AbortController();
  // Hides the dialog while `#show` is still publishing, so it returns before the dialog reaches
  // the stack or listens for Escape.
  subscribe('dialogShown', (name) => publish('hideDialog', name), over.signal);
  publish('showDialog', names[0]);
  // Without this, the subscription would go on hiding whatever later tests show.
  over.abort();

  await userEvent.keyboard('{Escape}');
  expect(shown()).toEqual([]);
  expect(heard.at(-1)).toBe(`hidden ${names[1]}`);
});

test('Escape passes over one that nobody sees', async () => {
  publish('showDialog', names[0]);
  publish('showDialog', names[1]);
  nodeOf(names[1]).classList.add('forceHide');
  await userEvent.keyboard('{Escape}');
  // The class has to go before the check, because `shown` asks for real visibility and would miss
  // this dialog, though it was never closed.
  nodeOf(names[1]).classList.remove('forceHide');

  expect(shown()).toEqual([names[1]]);
});

test('its title stays in the window, wherever it is dragged and however small the window gets', async () => {
  publish('showDialog', names[0]);
  const title = nodeOf(names[0]).querySelector('.dialogTitle') ?? document.body;
  const drag = async (x: number, y: number) => {
    const { left, top } = title.getBoundingClientRect();
    const press = {
      bubbles: true,
      isPrimary: true,
      pointerId: 1,
      buttons: 1,
      clientX: left + 20,
      clientY: top + 20,
    };
    title.dispatchEvent(new PointerEvent('pointerdown', press));
    for (const type of ['pointermove', 'pointerup']) {
      title.dispatchEvent(new PointerEvent(type, { ...press, clientX: x, clientY: y }));
    }
  };
  await drag(400, 300);
  // The press holds the title 20 pixels from its left and top edges, so a release at 400, 300
  // leaves it at 380, 280.
  expect(title.getBoundingClientRect()).toMatchObject({ left: 380, top: 280 });
  await drag(5000, 5000);
  expect(title.getBoundingClientRect()).toMatchObject({ right: 1000, bottom: 700 });

  await page.viewport(600, 500);
  // Nobody drags here: the dialog's own resize listener moves it back, perhaps a little after the
  // viewport has changed, hence the polling.
  await expect.poll(() => title.getBoundingClientRect().toJSON()).toMatchObject({ right: 600, bottom: 500 });
  await page.viewport(1000, 700);
});

test('it is resized by its edges, down to its least size', async () => {
  publish('showDialog', names[0]);
  const width = page.getByRole('separator', { name: 'Width' });
  width.element().focus();
  await userEvent.keyboard('{Home}{ArrowRight}');
  // Home goes to the least width of 275, and one arrow step adds 16.
  expect(nodeOf(names[0]).offsetWidth).toBe(291);
});
