import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import { ResponseStatus, Service } from '..';
import { type Callback, call } from './call';
import { getErrorText } from './errorText';
import { readList, type Sent, textOf } from './reading';

const readThings = (reply: Sent): [string[]] => [
  readList(reply, 'things', textOf).map((thing) => thing.trim()),
];

const failed = (errorText: string) => [new ResponseStatus(false, errorText)];

test.each([
  { reply: { success: true, things: ['a '] }, answer: [new ResponseStatus(true), ['a']] },
  { reply: { things: ['a'] }, answer: [new ResponseStatus(true), ['a']] },
  { reply: {}, answer: [new ResponseStatus(true), []] },
  { reply: { timezone: 1 }, answer: [new ResponseStatus(true), []] },
  { reply: '{"things": ["a"]}', answer: [new ResponseStatus(true), ['a']] },
  {
    reply: { success: false, errorText: 'One is missing.', things: ['a'] },
    answer: [new ResponseStatus(true, 'One is missing.'), ['a']],
  },
  { reply: { success: false, errorText: 'Session expired' }, answer: failed('Session expired') },
  { reply: { success: 'false', errorText: 'Session expired' }, answer: failed('Session expired') },
  { reply: { success: false, errorText: '', things: null }, answer: failed('An error occurred.') },
  { reply: { things: 'a' }, answer: failed('An error occurred.') },
  { reply: { things: [5, null, {}, 'a'] }, answer: [new ResponseStatus(true), ['5', 'a']] },
  { reply: ['a'], answer: failed('An error occurred.') },
])('the reply $reply is reported as $answer', async ({ reply, answer }) => {
  const demo = await startDemo({ anyOrigin: true });
  const service = new Service(demo.url);
  service.ignoreXss = true;
  await demo.answer('things', { body: reply });
  const ask = (callback: Callback<[string[]]>) =>
    call(service, { path: 'things' }, callback, readThings, { content: 'things' });
  expect(await answerOf(ask)).toEqual(answer);
});

test.each([
  { explain: undefined, errorText: 'An error occurred.' },
  { explain: getErrorText, errorText: 'Not permitted' },
])(
  'a failed request speaks for itself only where that is wanted: $explain',
  async ({ explain, errorText }) => {
    const demo = await startDemo({ anyOrigin: true });
    const service = new Service(demo.url);
    service.ignoreXss = true;
    await demo.answer('things', { status: 403, body: { errorText: 'Not permitted' } });
    const ask = (callback: Callback<[string[]]>) =>
      call(service, { path: 'things' }, callback, readThings, { explain });
    expect(await answerOf(ask)).toEqual(failed(errorText));
  },
);

test.each(['getHealth', 'getConfigUpdateStatus'] as const)('%s refuses to ask for nobody', (name) => {
  const service = new Service();
  expect(() => Reflect.apply(service[name], service, [])).toThrow('Callback required');
});
