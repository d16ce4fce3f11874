/*
 * Checks how the health of a web service is read and when its format lists are requested again.
 * Replies are set up per path with `demo.answer`, and `demo.requests` tells afterwards what was
 * really sent, which is how a kept answer is told from a repeated request.
 */
import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { ResponseStatus, urls } = KZWEB2;

// The old reply counts streams per recorder and has no version, system or process parts. The new
// one counts streams for the whole service. Both must be read by the same code.
test.each([
  {
    age: 'an old',
    reply: {
      success: true,
      errorText: 'One recorder is missing.',
      uptime: 86_400,
      servers: [
        {
          serverID: 1,
          serverAddress: '10.0.0.11',
          liveConnections: 2,
          passthroughError: 2,
          users: ['operator'],
          streams: { compressed: 3, uncompressed: 1 },
        },
        { serverID: 12 },
      ],
    },
    health: new KZWEB2.ServiceHealth(86_400, [
      new KZWEB2.ServerHealth(
        1,
        '10.0.0.11',
        2,
        0,
        KZWEB2.serverPassthroughErrors.connectError,
        ['operator'],
        new KZWEB2.ServerHealthStreamInfo(1, 3, 1),
      ),
      new KZWEB2.ServerHealth(12),
    ]),
  },
  {
    age: 'a new',
    reply: {
      uptime: 5,
      servers: [],
      streams: { compressed: 3, uncompressed: 1 },
      version: { service: '24.09.1.0', kzapi: '24.09.0.7', webServer: '2.4.1' },
      os: {
        system: 'Linux',
        release: '5.10',
        version: '#1',
        machine: 'x86_64',
        processor: 'arm',
        node: 'gw1',
      },
      processes: [{ name: 'web', cpu: 3, ram: 120_000, serverId: 1 }],
      system: { cores: 4, memory: { total: 8_000, available: 5_000 }, cpu: 12 },
    },
    health: new KZWEB2.ServiceHealth(
      5,
      [],
      new KZWEB2.ServiceHealthVersionInfo('24.09.1.0', '24.09.0.7', '2.4.1'),
      new KZWEB2.ServiceHealthOsInfo('Linux', '5.10', '#1', 'x86_64', 'arm', 'gw1'),
      [new KZWEB2.ServiceHealthProcessInfo('web', 3, 120_000, 1)],
      new KZWEB2.ServiceHealthSystemInfo(4, 8_000, 5_000, 12),
      new KZWEB2.ServiceHealthStreamInfo(3, 1),
    ),
  },
])('the health of $age web service is read', async ({ reply, health }) => {
  const { demo, service } = await startRecorders();
  await demo.answer(urls.health, { body: reply });
  const answer = await answerOf((callback) => service.getHealth(callback));
  // `errorText` is passed on even though the call succeeded. The new reply has none, so its status
  // is expected without a text. Recorder 12 sent only its id and must equal a `ServerHealth` built
  // from that id alone.
  expect(answer).toEqual([new ResponseStatus(true, reply.errorText), health]);
  // No `auth` parameter may appear, as this service has no token configured.
  expect(await demo.requests(urls.health)).toMatchObject([{ query: [] }]);
});

test('audio formats are asked for until there are some, export formats every time', async () => {
  const { demo, service } = await startRecorders();
  // The two audio replies are given in turn: first an empty list, then two formats.
  await demo.answer(urls.audio, { body: { formats: [] } }, { body: { formats: ['mp3', 'raw'] } });
  await demo.answer(urls.videoexport, { body: { success: true, formatTypes: ['mp4', 'ps'] } });
  const askAudio = () => answerOf((callback) => service.audioInputFormatTypes(callback));
  const askExport = () => answerOf((callback) => service.videoExportFormatTypes(callback));

  expect(await askAudio()).toEqual([new ResponseStatus(true), []]);
  expect(await askAudio()).toEqual([new ResponseStatus(true), ['mp3', 'raw']]);
  // Answered from the kept list. Three calls therefore make two requests, as the next line checks.
  expect(await askAudio()).toEqual([new ResponseStatus(true), ['mp3', 'raw']]);
  expect(await demo.requests(urls.audio)).toHaveLength(2);
  expect([await askExport(), await askExport()]).toEqual([
    [new ResponseStatus(true), ['mp4', 'ps']],
    [new ResponseStatus(true), ['mp4', 'ps']],
  ]);
  // Two calls, two requests: export formats are not kept, even though the first answer named some.
  expect(await demo.requests(urls.videoexport)).toHaveLength(2);
});
