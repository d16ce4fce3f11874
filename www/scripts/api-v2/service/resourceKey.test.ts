import { expect, test } from 'vitest';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import { sleepThrough } from '../../../../test/browser/sleepThrough';
import * as KZWEB2 from '..';

test('what a web service refuses after its restart is sent once more, with the new key', async () => {
  const demo = await startDemo({ recorders: ['depot'], anyOrigin: true });
  const service = new KZWEB2.Service(demo.url);
  service.csrf = true;
  await answerOf((callback) => service.getResourceKey(callback));
  const [[server]] = await resultsOf<[KZWEB2.Server[]]>((callback) => service.getServers(callback));
  const [cameras] = await resultsOf<[KZWEB2.Camera[]]>((callback) => server?.getCameras(callback));
  const [trigger] = await resultsOf<[KZWEB2.Trigger[]]>((callback) =>
    KZWEB2.getTriggers(callback, server as KZWEB2.Server),
  ).then(([triggers]) => triggers);
  const now = Date.now();
  const search = () =>
    answerOf((callback) =>
      KZWEB2.getSearch(callback, cameras.slice(0, 1), new Date(now - 60_000), new Date(now)),
    );
  const countKeys = async () => (await demo.requests(KZWEB2.urls.resourceKey)).length;

  await demo.endSessions();
  await demo.forgetRequests();
  expect((await search())[0].success).toBe(true);
  expect(await countKeys()).toBe(1);

  await demo.endSessions();
  const switchTo = (state: 0 | 1) => new Promise((resolve) => trigger?.toggle(state, resolve));
  expect(await switchTo(KZWEB2.triggerState.on)).toBe('accepted');
  expect(await switchTo(KZWEB2.triggerState.off)).toBe('accepted');

  // After a sleep, nobody expects it any more.
  await demo.endSessions();
  await demo.forgetRequests();
  await demo.hold(KZWEB2.urls.resourceKey);
  const late = search();
  await expect.poll(countKeys).toBe(1);
  sleepThrough(60_000);
  await demo.release(KZWEB2.urls.resourceKey);
  expect((await late)[0].success).toBe(false);

  // Whatever else is refused stays so.
  await demo.takeRights(server?.id ?? '', 'search');
  await demo.forgetRequests();
  expect((await search())[0].success).toBe(false);
  expect(await countKeys()).toBe(1);
});

test.each<{ change: string; turn: (service: KZWEB2.Service, url: string) => void; heard: string[] }>([
  {
    change: 'moved',
    turn: (service, url) => service.setUrl(url),
    heard: [KZWEB2.urls.resourceKey, KZWEB2.urls.users],
  },
  { change: 'been replaced', turn: (service, url) => service.changeHost(url), heard: [] },
])('what is refused once the web service has $change reaches $heard there', async ({ turn, heard }) => {
  const [old, other] = await Promise.all([startDemo({ anyOrigin: true }), startDemo({ anyOrigin: true })]);
  const service = Object.assign(new KZWEB2.Service(old.url), { ignoreXss: true, resourceKey: 'K-1' });
  await old.answer(KZWEB2.urls.users, { body: { success: false } });
  await other.answer(KZWEB2.urls.users, { body: { success: true } });
  await old.hold(KZWEB2.urls.users);
  const isTaken = new Promise((resolve) =>
    KZWEB2.ajax(
      {
        url: service.url() + KZWEB2.urls.users,
        data: { key: 'K-1' },
        success: () => resolve(true),
        error: () => resolve(false),
      },
      service,
    ),
  );
  await expect.poll(() => old.requests(KZWEB2.urls.users)).toHaveLength(1);
  turn(service, other.url);
  await old.releaseOne(KZWEB2.urls.users);

  expect(await isTaken).toBe(heard.length > 0);
  expect((await other.requests()).map(({ path }) => path)).toEqual(heard);
  expect(await old.requests(KZWEB2.urls.users)).toHaveLength(1);
});
