/*
 * Double and triple clicks on questions, alerts, a menu and the bare page show which clicks count
 * once `ignoreStrayClicks` listens. A click is dropped when it quickly follows one in another
 * layer. Each test starts the listeners anew, and the signal removes them at its end.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { showMenu } from '../menu/showMenu';
import { askYesOrNo } from '../modal/askYesOrNo';
import { showAlert } from '../modal/showAlert';
import { isFree } from './claimPress';
import { ignoreStrayClicks } from './ignoreStrayClicks';

function start() {
  const over = new AbortController();
  onTestFinished(() => over.abort());
  ignoreStrayClicks(over.signal);
  return over.signal;
}

const button = (name: string) => page.getByRole('button', { name, exact: true });
const question = page.getByRole('alertdialog');

test('a double click answers one question, and the next one waits to be read', async () => {
  start();
  const answered: string[] = [];
  askYesOrNo('Change it for others?', () => {
    answered.push('others');
    askYesOrNo('Lose your own rights?', () => answered.push('own'));
  });
  await button('Yes').dblClick();
  await expect.element(question).toHaveTextContent('Lose your own rights?');
  expect(answered).toEqual(['others']);
  // The dropped half of the double click has spent the first click, so this press counts however
  // soon it comes.
  await button('Yes').click();
  expect(answered).toEqual(['others', 'own']);

  showAlert('Gate is gone.');
  showAlert('Yard is gone.');
  await button('OK').dblClick();
  await expect.element(question).toHaveTextContent('Yard is gone.');
  await button('OK').click();
});

test('a third click in quick succession answers the next question', async () => {
  start();
  for (const name of ['Gate', 'Yard', 'Dock']) showAlert(`${name} is gone.`);
  // The first click closes "Gate", the second falls on "Yard" and is dropped, and the third closes
  // "Yard". Three clicks thus answer two alerts.
  await button('OK').tripleClick();
  await expect.element(question).toHaveTextContent('Dock is gone.');
  await button('OK').click();
});

test('a double click on an entry of a menu presses nothing beneath it, but one on the page is two presses', async () => {
  const signal = start();
  const events: string[] = [];
  const note = (event: Event) => events.push(event.type);
  // The window's capturing listener runs before this one, so a stray press is claimed by now and
  // `isFree` leaves it out.
  document.body.addEventListener('pointerdown', (press) => isFree(press) && note(press), { signal });
  for (const type of ['click', 'dblclick']) document.body.addEventListener(type, note, { signal });
  showMenu([{ text: 'Preset 1', onChoose: () => events.push('chosen') }], { x: 100, y: 100 });
  await page.getByRole('menuitem', { name: 'Preset 1' }).dblClick();
  expect(events).toEqual(['pointerdown', 'chosen', 'click']);

  events.length = 0;
  await page.elementLocator(document.body).dblClick({ position: { x: 300, y: 5 } });
  // Both clicks lie in no layer, so neither is stray and the `dblclick` comes through as well.
  expect(events).toEqual(['pointerdown', 'click', 'pointerdown', 'click', 'dblclick']);
});
