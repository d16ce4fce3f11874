/*
 * Holds back the reply to one search or export and checks that neither a second one on another
 * recorder nor a question to the web service itself has to wait for it.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { urls } = KZWEB2;

test.each([
  {
    what: 'search',
    path: urls.time,
    ask: (server: KZWEB2.Server, id: string) =>
      new KZWEB2.Search(id, [new KZWEB2.Camera(server, '1')]).getTime(() => {}),
  },
  {
    what: 'export',
    path: urls.videoexport,
    ask: (server: KZWEB2.Server, id: string) => new KZWEB2.VideoExport(server, id).getStatus(() => {}),
  },
])('while one $what hangs, another one is still asked, and so is the web service', async ({ path, ask }) => {
  const { demo, service, gate, warehouse } = await startRecorders();
  await demo.hold(path);
  // Faked only after the set-up, which thus runs in real time; the four seconds below then pass at
  // once.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  ask(gate, '7');
  await expect.poll(() => demo.requests(path)).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(4000);
  ask(warehouse, '8');
  service.getServers(() => {});
  // The first request still counts here, as nothing releases it.
  await expect.poll(() => demo.requests(path)).toHaveLength(2);
  await expect.poll(() => demo.requests(urls.getServerList)).toHaveLength(1);
});
