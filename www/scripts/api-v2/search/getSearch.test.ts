/*
 * Checks how a search is opened: what goes out for a mix of inputs, how the parts of a reply find
 * their inputs, which odd replies still make a search, and how a failure is told. Some tests take
 * the answers of a started depot as they are. Others go through `searchAnswered`, which sets one
 * answer for the search path before it asks, so that each reply can be tried on its own.
 */
import { expect, test } from 'vitest';
import type { Answer } from '../../../../demo/steering';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { recordedMinutes, startDepot } from '../../../../test/browser/depot';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { urls, ResponseStatus } = KZWEB2;
const { Date2IETF } = KZWEB2.util;
const [start, end] = recordedMinutes(10);

/** What a search of microphone 1 and camera 1 makes of an answer. */
async function searchAnswered(answer: Answer) {
  const { demo, gate } = await startRecorders();
  await demo.answer(urls.search, answer);
  // Both inputs have the id 1, one as a number and one as a text. A clip that was looked up among
  // inputs of the wrong kind would thus find a match there, and the test would notice.
  const [microphone, camera] = [new KZWEB2.AudioDevice(gate, 1), new KZWEB2.Camera(gate, '1')];
  const [status, search] = await answerOf<[KZWEB2.ResponseStatus, KZWEB2.Search?]>((callback) =>
    KZWEB2.getSearch(callback, [microphone, camera], start, end),
  );
  return { status, search, microphone, camera };
}

test('a search names its inputs kind by kind, and finds the clips of each', async () => {
  const { service, depot, fetchCamera, fetchAudioDevice, sentTo } = await startDepot();
  const [camera, microphone] = [await fetchCamera('aisle'), await fetchAudioDevice('yard')];
  const [serials] = await resultsOf<[KZWEB2.SerialDevice[]]>((callback) => depot.getSerialDevices(callback));
  // The inputs stand in another order than the query names them, and one microphone has no id. The
  // query below has `audio=1` alone, so an input without an id adds nothing to it.
  const inputs = [...serials.slice(0, 1), microphone, new KZWEB2.AudioDevice(depot), camera];

  const [search] = await resultsOf<[KZWEB2.Search]>((done) =>
    KZWEB2.getSearch(done, inputs, start, end, true),
  );

  const span = `start=${Date2IETF(start)}&end=${Date2IETF(end)}`;
  expect(await sentTo(urls.search)).toEqual([
    `GET s=2&camera=769&audio=1&serial=${serials[0]?.id}&${span}&output=json&start_paused=1&key=${service.resourceKey}`,
  ]);
  // The sound frames follow from the span: 600 seconds at 8000 samples each, cut into frames of
  // 1024, make 4687.5, of which 4687 are whole.
  const sound = new KZWEB2.SearchAudioClipInfo(start, end, 0, 8000, 4687, 1024);
  expect(search).toMatchObject({
    server: depot,
    cameras: [camera],
    start,
    end,
    frames: 9000,
    frameInfo: { video: 9000, audio: 4687 },
    videoInformation: [{ camera, clips: [{ start, end }] }],
    audioInformation: [{ audioInput: microphone, frames: 4687, audioClipsInformation: [sound] }],
  });
});

test('clips go to the input of their own kind, whichever way its id is written', async () => {
  // The audio entry for device 2 belongs to no input that was asked for. It stays in the list with
  // null as its input, so positions still match the reply.
  const body = {
    search_id: 9,
    videoInfo: [{ deviceId: 1 }],
    audioInfo: [{ deviceId: '1' }, { deviceId: '2' }],
  };
  const { search, camera, microphone } = await searchAnswered({ body });
  expect(search?.searchId).toBe('9');
  expect(search?.videoInformation?.[0]?.camera).toBe(camera);
  expect(search?.audioInformation?.map(({ audioInput }) => audioInput)).toEqual([microphone, null]);
});

const clip = { startTime: '2024-01-31T12:00:00Z', endTime: '2024-01-31T12:01:00Z' };

// The rows in turn: a clip with an unreadable end is dropped and its neighbour kept; an empty
// reply is still a search; `frames` counts alone, but gives way to `frameCounts`, so 7 becomes 5.
// In the older text, `odd` has no value and `end=a=b` splits into three, so both are passed over.
test.each([
  {
    body: { videoInfo: [{ clips: [{ ...clip, endTime: 'noon' }, clip] }] },
    found: { videoInformation: [{ clips: [{ start: new Date(clip.startTime) }] }] },
  },
  { body: {}, found: { searchId: '', frames: 0, start: undefined, videoInformation: undefined } },
  { body: { frames: 7 }, found: { frames: 7, frameInfo: undefined } },
  { body: { frames: 7, frameCounts: { video: 5, audio: 2 } }, found: { frames: 5 } },
  {
    body: 'frames=120&start=2024-01-31T12%3A00%3A00Z&odd&end=a=b&search_id=9',
    found: { searchId: '9', frames: 120, start: new Date('2024-01-31T12:00:00Z'), end: undefined },
  },
])('the reply $body is a search', async ({ body, found }) => {
  expect((await searchAnswered({ body })).search).toMatchObject(found);
});

// Only the status 408 has a text of its own. The failure text of the web service, bare or as a
// JSON string, must not pass for a search.
test.each([
  { answer: { status: 408 }, errorText: 'A timeout has occurred requesting the search.' },
  { answer: { body: KZWEB2.errors.search }, errorText: 'An error occurred.' },
  { answer: { body: JSON.stringify(KZWEB2.errors.search) }, errorText: 'An error occurred.' },
])('the answer $answer fails with $errorText', async ({ answer, errorText }) => {
  expect(await searchAnswered(answer)).toMatchObject({
    status: new ResponseStatus(false, errorText),
    search: undefined,
  });
});

test.each(['3.0.0.0', '7.5.0.0'])('a search opens on a web service %s on another site', async (version) => {
  const { depot } = await startDepot({ version });
  const inputs = [new KZWEB2.Camera(depot, 769)];
  const [search] = await resultsOf<[KZWEB2.Search]>((callback) =>
    KZWEB2.getSearch(callback, inputs, start, end),
  );
  expect(search).toMatchObject({ start, end, frames: 9000 });
  // A second request with the search just opened shows that it can be used, not merely that its
  // reply was read.
  expect(await resultsOf((callback) => search.playing(callback))).toEqual([true]);
});

test('nothing is sent without inputs, or without a resource key that is needed', async () => {
  const { demo, service, depot } = await startDepot();
  service.resourceKey = '';
  // The two refusals reach the caller differently: missing inputs are told to the callback, while
  // the missing key is thrown at once. The last check makes sure that neither sent a request.
  expect(await answerOf((callback) => KZWEB2.getSearch(callback, [], start, end))).toEqual([
    new ResponseStatus(false, 'No search inputs provided.'),
  ]);
  expect(() => KZWEB2.getSearch(() => {}, [new KZWEB2.Camera(depot, 769)], start, end)).toThrow(
    'CSRF enforced, passthrough will not work.',
  );
  expect(await demo.requests(urls.search)).toEqual([]);
});
