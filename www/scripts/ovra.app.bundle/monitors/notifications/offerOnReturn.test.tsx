/*
 * Plays through, on a stopped clock that passTime moves on, what becomes of notification cards
 * while nobody touches the device. A card goes from notify through receiveNotification into
 * ApplicationStore, runs out after ten seconds on show, and comes back about a second after a
 * touch that ends an absence of over a minute. getCards reads the store in order, the card on show
 * first. The list of missed cards outlives a test, so the set-up has to empty it.
 */
import { flushSync } from 'react-dom';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { render } from '../../../../../test/browser/render';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import { takeMouseAway } from '../../../../../test/browser/takeMouseAway';
import ApplicationActions from '../../actions/ApplicationActions';
import { noteOutsideActivity } from '../../host/deviceActivity';
import { InAppNotification } from '../../inappnotification/InAppNotification';
import ApplicationStore from '../../stores/ApplicationStore';
import { watchReturns } from './offerOnReturn';
import { receiveNotification } from './receiveNotification';

const MINUTE = 60_000;

/**
 * Neither a pause nor outside activity, so watchReturns counts it as a touch.
 */
const touch = () => void window.dispatchEvent(new Event('pointerdown'));

const getCards = () =>
  ApplicationStore.getState().inAppNotifications.map(({ header, content }) => `${header}: ${content}`);

function notify(rule: string, { text = 'Person', camera = 1 } = {}) {
  const source = { source_type: 1, source_id: { id: camera } };
  const additionalData = { foreground: true, rule_name: rule, rule_id: 1, server_id: '2', ...source };
  // React has rendered the card when this returns, so the next passTime counts against a card that
  // is on show.
  flushSync(() => receiveNotification({ title: rule, message: text, additionalData }));
}

/**
 * Matches a card that is offered later: four digits in a row, as in a year, then a line break
 * before the text. A fresh "Yard: Person" doesn't match, so this also tells the two apart.
 */
const dated = (rule: string, text = 'Person') =>
  expect.stringMatching(new RegExp(`^${rule}: .*\\d{4}.*\\n${text}$`));

beforeEach(async () => {
  forgetRun();
  await takeMouseAway();
  stopClock();
  // Listening starts here and ends with the test. The start counts as a touch, so the one below
  // ends no absence: it drops the missed cards without offering them.
  onTestFinished(watchReturns());
  touch(); // what the test before has missed is seen
  render(<InAppNotification />);
});

test('whoever comes back is offered once, with their dates, the cards that have gone meanwhile', () => {
  const { vibrations } = startFakePhone();
  passTime(60 * MINUTE);
  notify('Yard');
  notify('Gate');
  expect([getCards(), vibrations.length]).toEqual([['Yard: Person', 'Gate: Person'], 2]);
  passTime(10_000);
  passTime(10_000);
  expect(getCards()).toEqual([]); // or it would cover the pictures of a display for ever

  // Activity outside the page is no touch: it neither offers the cards nor ends the absence.
  noteOutsideActivity();
  passTime(MINUTE);
  expect(getCards()).toEqual([]);
  touch();
  expect(getCards()).toEqual([]);
  // The cards wait for this timeout, so that the finger is up before they appear.
  passTime(1000);
  expect(getCards()).toEqual([dated('Yard'), dated('Gate')]);
  passTime(10_000);
  passTime(10_000);
  passTime(10 * MINUTE);
  touch();
  passTime(1000);
  expect(getCards()).toEqual([]);
});

test('an alarm that brings somebody back is shown before all earlier ones of the same rule', () => {
  for (const text of ['Ann', 'Tom', 'Ben']) {
    passTime(60 * MINUTE);
    notify('Yard', { text });
  }
  touch();
  passTime(1000);
  // Ben's card is still on show at the touch and stays first, undated. Ann and Tom were noted
  // under ids of their own, so neither has replaced the other.
  expect(getCards()).toEqual(['Yard: Ben', dated('Yard', 'Ann'), dated('Yard', 'Tom')]);
});

test('after a night of rain, the one siren is among the few cards that are offered', () => {
  passTime(60 * MINUTE);
  notify('Yard');
  passTime(10_000);
  notify('Siren');
  passTime(10_000);
  // Cameras 2 to 15 make 14 more cards, 16 with the first two. Six are offered, and the repeated
  // rule must not push out the siren.
  for (let camera = 2; camera < 16; camera++) {
    notify('Yard', { camera });
    passTime(10_000);
  }
  passTime(60 * MINUTE);
  touch();
  passTime(1000);
  expect(getCards()).toEqual([dated('Yard'), dated('Siren'), ...Array(4).fill(dated('Yard'))]);
});

test('what happens now is shown before the cards of the night that still wait, and these make room for it', () => {
  passTime(60 * MINUTE);
  const rules = ['Yard', 'Gate', 'Door', 'Ramp', 'Roof', 'Shed'];
  for (const rule of rules) {
    notify(rule);
    passTime(10_000);
  }
  passTime(60 * MINUTE);
  touch();
  passTime(1000);
  expect(getCards()).toEqual(rules.map((rule) => dated(rule)));
  notify('Siren');
  notify('Shed', { camera: 2 });
  notify('Dock');
  const news = ['Siren: Person', 'Shed: Person', 'Dock: Person'];
  // Nine cards are cut to six: Yard keeps its place because it is on show, the three new ones
  // follow, and the waiting Gate, Door and old Shed go.
  expect(getCards()).toEqual([dated('Yard'), ...news, dated('Ramp'), dated('Roof')]);
});

test('a card that waits for its answer holds up no missed one, and comes after them', () => {
  const asked = { id: 'asked', header: 'Event', content: 'Old', givesWay: 'always' } as const;
  ApplicationActions.setInAppNotification(asked);
  passTime(60 * MINUTE);
  notify('Yard');
  notify('Gate');
  passTime(10_000);
  passTime(10_000);
  expect(getCards()).toEqual(['Event: Old']);
  passTime(60 * MINUTE);
  touch();
  passTime(1000);
  notify('Siren');
  expect(getCards()).toEqual([dated('Yard'), 'Siren: Person', dated('Gate'), 'Event: Old']);
});

test.each([
  { who: 'has left the phone on the desk for two minutes', seconds: 120, offered: [dated('Yard')] },
  { who: 'has only rested their hands', seconds: 50, offered: [] },
])('whoever $who is offered $offered.length of the cards that have gone', ({ seconds, offered }) => {
  passTime(30_000);
  notify('Yard');
  // The touch comes 120 or 50 seconds after the last one, on either side of the 60 of ABSENCE. The
  // card has run out both times, after 90 or 20 seconds.
  passTime(seconds * 1000 - 30_000);
  touch();
  passTime(1000);
  expect(getCards()).toEqual(offered);
});

test('a card that brings somebody back has its whole time from then on, also while another one waits', () => {
  passTime(60 * MINUTE);
  notify('Yard');
  notify('Gate');
  passTime(9900);
  // The touch gives the shown card a new turn, so Yard goes 10,000 ms after it, at 19,900 in all.
  // Gate's own ten seconds start only then.
  flushSync(touch);
  passTime(9900);
  expect(getCards()).toEqual(['Yard: Person', 'Gate: Person']);
  passTime(100);
  expect(getCards()).toEqual(['Gate: Person']);
  passTime(10_000);
  expect(getCards()).toEqual([]);
});

test('the very touch that brings somebody back can answer a card, which is not offered again', async () => {
  passTime(60 * MINUTE);
  notify('Yard');
  notify('Gate');
  // A real click begins with a pointer press, which counts as the return and renews the card
  // before the button dismisses it. A dismissed card hasn't gone by itself, so it isn't missed.
  await page.getByRole('button', { name: 'Dismiss' }).click();
  passTime(1000);
  expect(getCards()).toEqual(['Gate: Person']);
});

test('a card that comes just before the device is put aside has its whole time after that', () => {
  notify('Yard');
  passTime(9000);
  flushSync(() => ApplicationActions.setRunState(true));
  passTime(60 * MINUTE);
  flushSync(() => ApplicationActions.setRunState(false));
  // Had the time before the pause counted, one second would have been left and the card would be
  // gone by now.
  passTime(9000);
  expect(getCards()).toEqual(['Yard: Person']);
  passTime(1000);
  expect(getCards()).toEqual([]);
});
