import { expect, test } from 'vitest';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { recordedMinutes, startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

const { urls, AudioDevice, ResponseStatus } = KZWEB2;
const gate = new KZWEB2.Server(new KZWEB2.Service('http://recorder.test'), 'Gate', '1', true, '0x1f');
const intercom = new AudioDevice(gate, 3, 'Intercom', true, true, true);

test.each([
  { address: intercom.getAudio('raw', undefined, 5, 9), query: 's=0x1f;a=3;type=raw;now' },
  { address: intercom.getAudio('raw', '0x9', 0), query: 's=0x9;startFrame=0;a=3;type=raw;now' },
  {
    address: intercom.getAudio('native', '0x9', 5, 9),
    query: 's=0x9;startFrame=5;endFrame=9;a=3;type=native;now',
  },
  { address: new AudioDevice(gate, 3).getAudioOutput(), query: 's=0x1f&a=3&type=native' },
])('an address asks for $query', ({ address, query }) => {
  expect(address.replace(/;\d+$/, ';now')).toBe(`http://recorder.test/${urls.audio}?${query}`);
});

test.each([
  { enabled: false, isFitted: true },
  { enabled: true, isFitted: false },
])('a device that is enabled $enabled and fitted $isFitted is refused', ({ enabled, isFitted }) => {
  expect(() => new AudioDevice(gate, 3, '', enabled, isFitted, true).getAudio('raw')).toThrow(
    'Audio device is not enabled or does not support audio input.',
  );
  expect(() => new AudioDevice(gate, 3, '', enabled, true, isFitted).sendAudio(() => {}, new Blob())).toThrow(
    'Audio device is not enabled or does not support audio output.',
  );
});

test('the sound of a search comes whole, or from one frame to another', async () => {
  const { fetchAudioDevice } = await startDepot();
  const microphone = await fetchAudioDevice('yard');
  const [start, end] = recordedMinutes(1);
  const [search] = await resultsOf<[KZWEB2.Search]>((done) =>
    KZWEB2.getSearch(done, [microphone], start, end),
  );
  const hear = async (type: string, first?: number, last?: number) =>
    (await fetch(microphone.getAudio(type, search.searchId, first, last))).arrayBuffer();

  const whole = new Int16Array(await hear('raw'));

  expect(whole.length).toBe((search.frameInfo?.audio ?? 0) * 1024);
  expect(whole.some((sample) => sample !== 0)).toBe(true);
  expect(new Int16Array(await hear('raw', 2, 4))).toEqual(whole.slice(2 * 1024, 5 * 1024));
  expect((await hear('native', 2, 4)).byteLength).toBe(3 * 1024);
});

test('talk-back reaches the speaker as it is, and a refusal is told', async () => {
  const { demo, fetchAudioDevice } = await startDepot();
  const speaker = await fetchAudioDevice('speaker');
  const send = (data: Blob | BufferSource, type?: string) =>
    answerOf((done) => speaker.sendAudio(done, data, type));

  expect(await send(Int16Array.of(1, -2), 'raw')).toEqual([new ResponseStatus(true), speaker]);
  await send(new Blob([Uint8Array.of(7)], { type: 'audio/basic' }));
  expect(await send(Uint8Array.of(7), 'raw')).toEqual([new ResponseStatus(false, 'Half a sample'), speaker]);

  expect(await demo.talkBack()).toEqual([
    { device: 3, type: 'raw', bytes: [1, 0, 0xfe, 0xff], time: expect.any(Number) },
    { device: 3, type: 'native', bytes: [7], time: expect.any(Number) },
  ]);
  expect((await demo.requests(urls.audio)).at(-2)).toMatchObject({
    query: [
      ['s', '2'],
      ['a', '3'],
    ],
    headers: { 'content-type': 'application/octet-stream' },
  });
});

test.each([
  { version: '24.09.1.0', success: true, pieces: 1 },
  { version: '7.5.0.0', success: false, pieces: 0 }, // it could only be asked by a script, which has no body
])('talk-back to a web service $version on another site succeeds $success', async (given) => {
  const { demo } = await startDepot({ version: given.version });
  const depot = new KZWEB2.Server(new KZWEB2.Service(demo.url), 'Harbour Depot', '2', false);
  const speaker = new AudioDevice(depot, 3, 'Gate Speaker', true, false, true);

  const [status] = await answerOf((callback) => speaker.sendAudio(callback, new Int16Array(8)));

  expect(status).toMatchObject({ success: given.success });
  expect(await demo.talkBack()).toHaveLength(given.pieces);
});
