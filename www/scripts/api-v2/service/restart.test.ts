import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import * as KZWEB2 from '..';

const { urls } = KZWEB2;

const gone = { status: 503 };
const there = { body: 'anything' };

test.each([
  { answers: [gone, there, there], retries: 1, confirmations: 2, isBack: true },
  { answers: [gone, there, gone], retries: 1, confirmations: 2, isBack: false },
  { answers: [gone], retries: 0, confirmations: 1, isBack: false },
])(
  'after the answers $answers, $retries retries and $confirmations confirmations, the web service is back: $isBack',
  async (given) => {
    const demo = await startDemo();
    const service = new KZWEB2.Service(demo.url);
    service.ignoreXss = true;
    await answerOf((callback) => service.version(callback));
    await demo.forgetRequests();
    await demo.answer(urls.version, ...given.answers);

    const answer = await answerOf<unknown[]>((callback) =>
      KZWEB2.util.notifyOnServiceRestart(callback, service, 1, given.retries, given.confirmations),
    );

    const failure = 'An error occurred when restarting the web service.';
    expect(answer).toEqual(
      given.isBack
        ? [new KZWEB2.ResponseStatus(true), service, true]
        : [new KZWEB2.ResponseStatus(false, failure), undefined, false],
    );
    expect(await demo.requests()).toHaveLength(given.answers.length);
  },
);
