import { hurry, Repetition } from '@brinmoor/chain';
import { expect, test, vi } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';
import { awaitRecorder } from './awaitRecorder';

const { urls } = KZWEB2;

test('a recorder that comes and goes gets a refused log-in three times, and again once one has succeeded', async () => {
  const { demo, service } = await startRecorders();
  const server = new KZWEB2.Server(service, 'North Gate', '1');
  const logIn = vi.fn(() => wait()); // it is refused
  const wait = () =>
    awaitRecorder(server, {
      repeat: (getState, ask) => new Repetition({ owner: server.id, getState, ask }),
      isWanted: () => true,
      onBack: logIn,
    });
  const change = (errorText: string) =>
    demo.answer(urls.getCameraList, { body: { success: false, errorText } });
  const countLogins = () => {
    hurry();
    return logIn.mock.calls.length;
  };

  await change('On');
  wait();
  for (const [index, answer] of ['Off', 'On', 'Off'].entries()) {
    await expect.poll(() => demo.requests(urls.getCameraList)).not.toEqual([]);
    await demo.forgetRequests();
    await change(answer);
    await expect.poll(countLogins).toBe(index + 1);
  }
  await demo.forgetRequests();
  await change('On');
  hurry();
  await demo.answer(urls.login, { body: { success: true, sessionId: '0x1f' } });
  await answerOf((callback) => server.login(callback, 'operator', 'pä ss&1'));
  expect(await demo.requests(urls.getCameraList)).toEqual([]);

  wait();
  await expect.poll(() => demo.requests(urls.getCameraList)).not.toEqual([]);
  await change('Off');
  await expect.poll(countLogins).toBe(4);
});
