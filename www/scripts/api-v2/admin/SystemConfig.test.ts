import { expect, test } from 'vitest';
import { answerOf, refusal, resultsOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import * as KZWEB2 from '..';

const { urls, ResponseStatus } = KZWEB2;

/** An old recorder with someone logged in, and ways to ask it anew. */
async function startOldMill(username: string, password: string) {
  const demo = await startDemo({ recorders: ['oldMill'] });
  const service = new KZWEB2.Service(demo.url);
  const server = new KZWEB2.Server(service, 'Old Mill', '3');
  await resultsOf((callback) => server.login(callback, username, password));
  const fetchSystem = async () => {
    const [system] = await resultsOf<[KZWEB2.SystemConfig]>((callback) =>
      server.getSystemInformation(callback),
    );
    return system;
  };
  return { demo, server, fetchSystem, system: await fetchSystem() };
}

test('a recorder is renamed, and keeps its texts as UTF-8 from now on', async () => {
  const { demo, server, system, fetchSystem } = await startOldMill('admin', 'grindstone');
  expect(system).toMatchObject({ isUtf8: false, hardwareInfo: { totalMemory: 2 ** 31 } });

  const renamed = await answerOf((callback) => system.setSystemName(callback, 'Mühle & Wehr'));
  const [enabled] = await answerOf((callback) => system.enableSystemUtf8(callback));

  expect([renamed, enabled]).toEqual([[new ResponseStatus(true), 'Mühle & Wehr'], new ResponseStatus(true)]);
  expect([server.name, system.systemName]).toEqual(['Mühle & Wehr', 'Old Mill']);
  const changed = await fetchSystem();
  expect(changed).toMatchObject({ systemName: 'Mühle & Wehr', isUtf8: true });

  await demo.forgetRequests();
  const answers: KZWEB2.ResponseStatus[] = [];
  changed.enableSystemUtf8((status) => answers.push(status));
  expect(answers).toEqual([new ResponseStatus(false, 'UTF-8 is already enabled on this system.')]);
  expect(await demo.requests(urls.systemInfo)).toEqual([]);
});

test('whoever may not change a recorder leaves its name as it is, also here', async () => {
  const { server, system } = await startOldMill('miller', 'grist');
  const [status] = await answerOf((callback) => system.setSystemName(callback, 'Mine'));
  expect([status, server.name]).toEqual([refusal('Not permitted'), 'Old Mill']);
});
