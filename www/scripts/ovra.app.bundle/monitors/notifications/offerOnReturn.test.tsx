import { flushSync } from 'react-dom';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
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

const touch = () => void window.dispatchEvent(new Event('pointerdown'));

const getCards = () =>
  ApplicationStore.getState().inAppNotifications.map(({ header, content }) => `${header}: ${content}`);

function notify(rule: string) {
  const data = { foreground: true, rule_name: rule, rule_id: 1, server_id: '2', source_type: 1 };
  flushSync(() => receiveNotification({ title: rule, message: 'Person', additionalData: data }));
}

beforeEach(async () => {
  forgetRun();
  await takeMouseAway();
  stopClock();
  onTestFinished(watchReturns());
  render(<InAppNotification />);
});

test('whoever comes back is offered with their dates what has come meanwhile, until somebody was there for it', () => {
  const { vibrations } = startFakePhone();
  const dated = (rule: string) => expect.stringMatching(new RegExp(`^${rule}: .*\\d{4}.*\\nPerson$`));
  passTime(60 * MINUTE);
  notify('Yard');
  notify('Gate');
  expect([getCards(), vibrations.length]).toEqual([['Yard: Person', 'Gate: Person'], 2]);
  passTime(10_000);
  passTime(10_000);
  expect(getCards()).toEqual([]); // or it would cover the pictures of a display for ever

  noteOutsideActivity();
  passTime(MINUTE);
  expect(getCards()).toEqual([]);
  touch();
  expect(getCards()).toEqual([]);
  passTime(1000);
  expect(getCards()).toEqual([dated('Yard'), dated('Gate')]);
  passTime(10_000);
  touch();
  passTime(10_000);
  passTime(10 * MINUTE);
  touch();
  passTime(1000);
  expect(getCards()).toEqual([dated('Gate')]);
});

test('whoever has only rested their hands for some minutes is told once', () => {
  passTime(2 * MINUTE);
  notify('Yard');
  passTime(2 * MINUTE);
  touch();
  passTime(1000);
  expect(getCards()).toEqual([]);
});

test('a card that brings somebody back has its whole time from then on', () => {
  passTime(60 * MINUTE);
  notify('Yard');
  passTime(8000);
  touch();
  passTime(1000);
  passTime(9000);
  expect(getCards()).toEqual(['Yard: Person']);
  passTime(1000);
  expect(getCards()).toEqual([]);
});

test('a card that comes just before the device is put aside has its whole time after that', () => {
  notify('Yard');
  passTime(9000);
  flushSync(() => ApplicationActions.setRunState(true));
  passTime(60 * MINUTE);
  flushSync(() => ApplicationActions.setRunState(false));
  passTime(9000);
  expect(getCards()).toEqual(['Yard: Person']);
  passTime(1000);
  expect(getCards()).toEqual([]);
});
