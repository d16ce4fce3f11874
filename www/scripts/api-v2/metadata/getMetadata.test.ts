/*
 * Checks the search for recorded stretches, from the request that goes out to the `Metadata`
 * object that comes back and what its session can do until logout. Where a recorder is needed, a
 * demo one answers, either from its own recordings or with an answer that the test sets before it
 * asks. Successful searches go through `find`, which covers the same day each time; failures are
 * read with `answerOf`, which keeps the status.
 */
import { expect, test } from 'vitest';
import type { Answer } from '../../../../demo/steering';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { recordedMinutes, startDepot } from '../../../../test/browser/depot';
import { loadPicture } from '../../../../test/browser/loadPicture';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { urls, ResponseStatus, MetadataItem } = KZWEB2;
const { Date2IETF } = KZWEB2.util;
const [start, end] = recordedMinutes(24 * 60);
const span = { start: Date2IETF(start), end: Date2IETF(end) };

const find = async (...inputs: KZWEB2.RecordedInput[]) =>
  (await resultsOf<[KZWEB2.Metadata]>((callback) => KZWEB2.getMetadata(callback, inputs, start, end)))[0];

/** Camera 1 of a recorder whose web service gives this answer. */
async function startAnswering(answer: Answer) {
  const { demo, gate } = await startRecorders();
  // The answer has to be in place before the caller searches, since the request goes out as part
  // of `getMetadata`.
  await demo.answer(urls.metadata, answer);
  return { demo, gate, camera: new KZWEB2.Camera(gate, 1) };
}

test('a day of a camera is a row of stretches without a gap, and one of a microphone a single one', async () => {
  const { fetchCamera, fetchAudioDevice, sentTo } = await startDepot();
  const [camera, microphone] = [await fetchCamera('mainGate'), await fetchAudioDevice('yard')];

  // Both kinds of input may be mixed in any order; the request and the result keep them apart.
  const { cameras, audioInputs } = await find(microphone, camera);

  expect(await sentTo(urls.metadata)).toEqual([
    `GET s=2&responseVersion=2&camera=1025&audio=1&start=${span.start}&end=${span.end}`,
  ]);
  expect(cameras[0]?.instance).toBe(camera);
  const stretches = cameras[0]?.metadata ?? [];
  // Shifting the list by one shows gaps: stretches a–b and b–c give [a, b, c] on both sides, while
  // a–b and c–d would give [a, c, d] against [a, b, d].
  expect([...stretches.map((one) => one.start), end]).toEqual([start, ...stretches.map((one) => one.end)]);
  expect(new Set(stretches.map(({ activeFlag }) => activeFlag))).toEqual(
    new Set(['freeRun', 'motion', 'alarm']),
  );
  // Flags of 0 make one plain stretch over the whole span.
  expect(audioInputs).toEqual([
    { instance: microphone, metadata: [new MetadataItem(start, end, 0)], ...span },
  ]);
});

test.each([
  { told: { body: '2.10.1.0' }, hasSession: false },
  { told: { body: '2.11.0.0' }, hasSession: true },
  { told: { body: '0.0.0.0' }, hasSession: true },
  { told: { status: 404 }, hasSession: false },
  { told: { status: 500 }, hasSession: false },
])('after the version $told, having a session is $hasSession', async ({ told, hasSession }) => {
  const { demo, service } = await startRecorders();
  await demo.answer(urls.version, told);
  const camera = new KZWEB2.Camera(new KZWEB2.Server(service, 'Harbour Depot', '2', false), 769);

  const { sessionId, cameras } = await find(camera);

  // The older reply is read as timelines only, so the session stays an empty text.
  expect(sessionId !== '').toBe(hasSession);
  expect(cameras).toMatchObject([{ instance: camera, ...span }]);
  expect(cameras[0]?.metadata[0]?.start).toEqual(start);
});

// 0xc1 is 0x80 + 0x40 + 0x01: motion, alarm and a bit without a name, which is dropped. Alarm wins
// as the active flag. With 0x01 alone the active flag is empty, not `freeRun`, which needs a plain
// 0; without bits it is undefined.
test.each([
  { bits: 0x00, flags: ['freeRun'], activeFlag: 'freeRun' },
  { bits: 0x40, flags: ['alarm'], activeFlag: 'alarm' },
  { bits: 0x80, flags: ['motion'], activeFlag: 'motion' },
  { bits: 0xc1, flags: ['alarm', 'motion'], activeFlag: 'alarm' },
  { bits: 0x01, flags: [], activeFlag: '' },
  { bits: undefined, flags: [], activeFlag: undefined },
])('the bits $bits stand for $flags', ({ bits, flags, activeFlag }) => {
  expect(new MetadataItem(start, end, bits)).toMatchObject({ flags, activeFlag });
});

// The two timeout statuses share one text. The last answer sets no status and fails by its body,
// which gets the general text.
test.each([
  { answer: { status: 408 }, errorText: 'A timeout has occurred requesting metadata.' },
  { answer: { status: 504 }, errorText: 'A timeout has occurred requesting metadata.' },
  { answer: { body: JSON.stringify(KZWEB2.errors.servers) }, errorText: 'An error occurred.' },
])('the answer $answer fails with $errorText', async ({ answer, errorText }) => {
  const { camera } = await startAnswering(answer);
  const answered = await answerOf((callback) => KZWEB2.getMetadata(callback, [camera], start, end));
  expect(answered).toEqual([new ResponseStatus(false, errorText)]);
});

test('there has to be something to ask about', async () => {
  // Without inputs there is no recorder to take from them, so the callback gets its failure before
  // a version or metadata request is made.
  const answered = await answerOf((callback) => KZWEB2.getMetadata(callback, [], start, end));
  expect(answered).toEqual([new ResponseStatus(false, 'No items to search.')]);
});

test('the session gives frames, also of a digital-PTZ view, until it is logged out', async () => {
  const { service, fetchCamera } = await startDepot();
  const camera = await fetchCamera('reception');
  const [view] = await resultsOf<[KZWEB2.Camera, unknown]>((done) =>
    camera.createDigitalPtzCamera(done, 'normal'),
  );
  const found = await find(camera);
  // With forwarding on, the camera's picture is asked for as it is, without size or quality. The
  // view still gets 320 by 180 at quality 5, and the loaded widths of 1280 and 320 confirm the
  // difference.
  service.jpegForwarding = new KZWEB2.ServiceJpegForwardingSettings(true, 1, 1);
  const [ofCamera = '', ofView = ''] = [camera, view].map((one) =>
    found.getFrameAtTime(one, start, 320, 180, 5),
  );

  const common = `${service.url()}${urls.metadata}?s=${found.sessionId};action=frame;time=${span.start};camera=1537`;
  // The number at the end can't be known beforehand, so a fixed word takes its place.
  expect([ofCamera, ofView].map((address) => address.replace(/;\d+$/, ';now'))).toEqual([
    `${common};format=jpeg;now`,
    `${common};session=2;digitalptz=${view.id};w=320;h=180;q=5;format=transcodedJpeg;now`,
  ]);
  expect([(await loadPicture(ofCamera)).width, (await loadPicture(ofView)).width]).toEqual([1280, 320]);

  // The order matters: the first use succeeds while the session lives, and the same call fails
  // once it is logged out.
  await resultsOf((callback) => found.notifyUse(callback));
  await resultsOf((callback) => found.logout(callback));
  expect(await answerOf((callback) => found.notifyUse(callback))).toMatchObject([{ success: false }]);

  // With its session id emptied, the object gives no frame address and reports a failed logout.
  found.sessionId = '';
  expect(found.getFrameAtTime(camera, start, 320, 180, 5)).toBe('');
  expect(await answerOf((callback) => found.logout(callback))).toEqual([
    new ResponseStatus(false, 'Metadata instance is not avaialble.'),
  ]);
});

// The search is for camera 1, so neither an empty reply nor one for camera 2 leads to a recorder.
// `getMetadata` then sets the recorder that it asked, and the logout can reach it.
test.each([{}, { 2: span }])('a session is ended though its cameras %j name no recorder', async (cameras) => {
  const { demo, camera } = await startAnswering({ body: { sessionId: '0x99', cameras } });
  const found = await find(camera);
  await answerOf((callback) => found.logout(callback));
  expect(await demo.requests(urls.logout)).toMatchObject([{ query: [['s', '0x99']] }]);
});

test('older callers get the older shape, and leave no session behind', async () => {
  // Only the alarm and motion bits survive the way through `MetadataItem`, so 0xc1 comes back as
  // 0xc0. Camera 2 and microphone 3 were not asked for and are missing from the older shape.
  const stretches = [0xc1, 0].map((flags) => ({ ...span, flags }));
  const timeline = { ...span, metadata: stretches };
  const body = { sessionId: '0x99', cameras: { 1: timeline, 2: timeline }, audio: { 3: timeline } };
  const { demo, camera } = await startAnswering({ body });

  const [timelines] = await resultsOf((callback) => KZWEB2.metadata(callback, [camera], start, end));

  expect(timelines).toEqual({
    1: { ...span, metadata: { 0: { ...span, flags: 0xc0 }, 1: { ...span, flags: 0 } } },
  });
  // The logout is sent without waiting for its answer, so it may arrive after the callback has
  // run; hence the polling.
  await expect.poll(() => demo.requests(urls.logout)).toMatchObject([{ query: [['s', '0x99']] }]);
});
