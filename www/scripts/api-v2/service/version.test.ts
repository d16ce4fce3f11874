import { expect, onTestFinished, test } from 'vitest';
import type { Answer } from '../../../../demo/steering';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import * as KZWEB2 from '..';

const { config, ServiceVersion, urls } = KZWEB2;

test.each([
  { text: '19.5.0.0', printed: '19.05.0.0' },
  { text: '18.5.0.0', printed: '18.5.0.0' },
  { text: '19.10.2.3', printed: '19.10.2.3' },
  { text: '7.05.0.0', printed: '7.5.0.0' },
  { text: '7.6.x.0.1', printed: '7.6.0.1' },
  { text: '7a.6.0.1', printed: '7.6.0.1' },
  { text: '1.2.3', printed: undefined },
  { text: '1.2.3.4.5', printed: undefined },
])('the version $text is printed as $printed', ({ text, printed }) => {
  const version = new ServiceVersion(1, 1, 1, 1);
  expect(version.populateFromString(text)).toBe(printed !== undefined);
  expect(String(version)).toBe(printed ?? '1.1.1.1');
});

test.each([
  { older: new ServiceVersion(7, 5, 999), newer: new ServiceVersion(7, 6) },
  { older: new ServiceVersion(7, 99, 99, 99), newer: new ServiceVersion(8) },
  { older: new ServiceVersion(7, 6, 0, 1), newer: new ServiceVersion(7, 6, 0, 2) },
])('$older is older than $newer', ({ older, newer }) => {
  expect([older.lessThan(newer), older.greaterThan(newer), older.equals(newer)]).toEqual([
    true,
    false,
    false,
  ]);
  expect([newer.lessThan(older), newer.greaterThan(older)]).toEqual([false, true]);
  expect([older.lessThan(older), older.greaterThan(older), older.equals(older)]).toEqual([
    false,
    false,
    true,
  ]);
});

const unreadable = 'An error occurred processing the version.';

test.each<{
  reply: string;
  answer: Answer;
  text?: string;
  available?: string;
  errorText?: string;
  later?: string;
}>([
  {
    reply: 'both versions',
    answer: { body: { version: '24.9.1.0', availableVersion: '24.9.2.0' } },
    text: '24.09.1.0',
    available: '24.09.2.0',
  },
  { reply: 'plain text', answer: { body: '7.5.100.0\n' }, text: '7.5.100.0', available: '0.0.0.0' },
  // A proxy answers so as well, as long as the web service restarts.
  {
    reply: 'status 404',
    answer: { status: 404 },
    text: '2.0.0.0',
    available: '0.0.0.0',
    later: '99.01.0.0',
  },
  { reply: 'no version', answer: { body: { success: true } }, errorText: unreadable },
  { reply: 'a page', answer: { body: '<p>Build 1.2.3.4</p>' }, errorText: unreadable },
  { reply: 'a refusal', answer: { body: { success: false, errorText: 'Starting' } }, errorText: 'Starting' },
  { reply: 'status 500', answer: { status: 500 }, errorText: 'An error occurred.' },
  { reply: 'silence', answer: { fault: 'silence' }, errorText: 'An error occurred.' },
])('$reply gives the version $text, or the error "$errorText"', async ({ answer, ...expected }) => {
  const { requestTimeout } = config;
  onTestFinished(() => {
    config.requestTimeout = requestTimeout;
  });
  config.requestTimeout = answer.fault ? 50 : requestTimeout;
  const demo = await startDemo();
  await demo.answer(urls.version, answer);
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  const ask = () => answerOf((callback) => service.version(callback));

  const { text, available, errorText } = expected;
  const [status, ...versions] = await ask();
  expect(status).toEqual(new KZWEB2.ResponseStatus(!errorText, errorText));
  expect(versions.map(String)).toEqual(errorText ? [] : [text, text, available]);

  // What was told is not asked again.
  config.requestTimeout = requestTimeout;
  await demo.answer(urls.version, { body: { version: '99.1.0.0' } });
  const [, later] = await ask();
  expect(later).toBe(expected.later ?? text ?? '99.01.0.0');
});

test.each<{ version: string; answer?: Answer; text?: string }>([
  { version: '7.5.0.0', text: '7.5.0.0' }, // its answer can only be read as a script
  { version: '24.09.1.0', answer: { fault: 'silence' } },
  { version: '24.09.1.0', answer: { fault: 'cut' } },
  { version: '24.09.1.0', answer: { status: 404 } },
  { version: '24.09.1.0', answer: { status: 404, isFromProxy: true } },
])(
  'across sites, version $version that answers $answer counts as $text, and is asked anew',
  async (given) => {
    const { requestTimeout } = config;
    onTestFinished(() => {
      config.requestTimeout = requestTimeout;
    });
    const demo = await startDemo({ version: given.version });
    const service = new KZWEB2.Service(demo.url);
    const ask = () => answerOf((callback) => service.version(callback));
    if (given.answer) {
      await demo.answer(urls.version, given.answer);
      if (given.answer.fault === 'silence') config.requestTimeout = 50;
    }
    const answers = await Promise.all([ask(), ask()]);
    expect(answers.map(([, text]) => text)).toEqual([given.text, given.text]);

    config.requestTimeout = requestTimeout;
    await demo.release(urls.version);
    expect((await ask())[1]).toBe(given.version);
  },
);

test('cross-origin requests are possible once the version is known to allow them; it is asked once', async () => {
  const demo = await startDemo({ version: '7.6.0.0' });
  const service = new KZWEB2.Service(demo.url);
  expect([service.supportsCors(), service.supportsCors()]).toEqual([false, false]);
  await expect.poll(() => service.supportsCors()).toBe(true);
  expect(await demo.requests()).toHaveLength(1);
});
