/*
 * Draws CameraThumbnail in a browser against a demo service and recognises whose picture is shown
 * by its pixels, not by its address. Each test starts a room of its own, steers how the service
 * treats requests for one path (held, answered wrongly, released) and counts them. Where waiting
 * matters, the clock is stopped and moved by hand, past the 150 ms of rest that come before a
 * request. The thumbnail cache outlives a single test, so it is emptied before each one.
 */
import { hurry } from '@brinmoor/chain';
import { beforeEach, expect, test } from 'vitest';
import type { Answer } from '../../../../../demo/steering';
import { readOwner } from '../../../../../demo/thumbnailOwners';
import { addService } from '../../../../../test/browser/addService';
import { startDemo } from '../../../../../test/browser/demo';
import { pixelsOf } from '../../../../../test/browser/pixelsOf';
import { render } from '../../../../../test/browser/render';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import * as KZWEB2 from '../../../api-v2';
import { urls } from '../../../api-v2/head/urls';
import { thumbnailCache } from '../../libs/video/thumbnailCache';
import { Camera } from '../../types/Camera';
import { CameraThumbnail } from './CameraThumbnail';

const PATH = urls.cachedThumbnail;

// A picture kept by one test could otherwise be found by the next, which would then count too few
// requests.
beforeEach(() => thumbnailCache.forget());

async function startTestRoom() {
  const demo = await startDemo({ recorders: ['testRoom'] });
  const server = new KZWEB2.Server(addService(demo.url), 'Test Room', '20', false, '20');
  // Each call makes a new object, so a picture is found again by the camera's key and not by the
  // identity of the object.
  const camera = (id: number) => new Camera(new KZWEB2.Camera(server, id, 0, '', false, false, true));
  const countRequests = async () => (await demo.requests(PATH)).length;
  return { demo, camera, countRequests };
}

const findPicture = () => document.querySelector<HTMLImageElement>('img');

/** The camera whose picture is shown. */
async function findShown(): Promise<number | undefined> {
  const picture = findPicture();
  // Before decoding there may be no pixels to read. A broken picture rejects here, and a
  // surrounding poll then tries again.
  await picture?.decode();
  return picture ? readOwner(pixelsOf(picture)).camera : undefined;
}

test('never shows the picture of one camera in the place of another, and keeps each under its own key', async () => {
  const { demo, camera, countRequests } = await startTestRoom();
  const { redraw } = render(<CameraThumbnail camera={camera(1)} />);
  await expect.poll(findShown).toBe(1);

  // Holding the answer keeps open the moment in which camera 2 has no picture yet. The new key
  // mounts a fresh Picture, so the one of camera 1 has to be gone at once.
  await demo.hold(PATH);
  redraw(<CameraThumbnail camera={camera(2)} />);
  expect(findPicture()).toBeNull();
  await expect.poll(countRequests).toBe(2);
  redraw(<CameraThumbnail camera={camera(3)} />);
  // Index 1 is the second request, that of camera 2. Its Picture is unmounted when camera 3 takes
  // the place, and the cleanup aborts the request.
  await expect.poll(async () => (await demo.requests(PATH))[1]?.isGivenUp).toBe(true);
  await demo.release(PATH);
  await expect.poll(findShown).toBe(3);

  // Both pictures are in the cache and are found in the first render, so no poll is needed.
  for (const id of [1, 3]) {
    redraw(<CameraThumbnail camera={camera(id)} />);
    expect(await findShown()).toBe(id);
  }
  // One request each for cameras 1, 2 and 3. Going back to 1 and 3 added none.
  expect(await countRequests()).toBe(3);
});

// The column requests counts per camera. Answers that fail at once are tried twice, so 5 cameras
// make 5 * 2 = 10 requests. Silence fails only after the 10,000 ms that fetchThumbnail allows, and
// 5 * 1 = 5 shows that the fifth camera had its turn.
test.each<{ name: string; answer: Answer; patience: number; requests: number }>([
  { name: 'an HTML page', answer: { body: '<h1>Log in</h1>' }, patience: 0, requests: 2 },
  { name: 'a refusal', answer: { status: 403 }, patience: 0, requests: 2 },
  { name: 'half a picture', answer: { fault: 'cut' }, patience: 0, requests: 2 },
  { name: 'nothing', answer: { fault: 'silence' }, patience: 10_000, requests: 1 },
])('leaves the placeholder where $name comes, and its turn to others', async (example) => {
  const { demo, camera, countRequests } = await startTestRoom();
  await demo.answer(PATH, example.answer);
  stopClock();
  // One more than may be asked for at once.
  render([1, 2, 3, 4, 5].map((id) => <CameraThumbnail key={id} camera={camera(id)} />));
  passTime(150);
  // At least 4, because quick failures may already have made way for further requests.
  await expect.poll(countRequests).toBeGreaterThanOrEqual(4);
  passTime(example.patience);
  await expect.poll(countRequests).toBe(5 * example.requests);
  expect(findPicture()).toBeNull();
});

test.each([
  { when: 'when the network returns', happen: () => window.dispatchEvent(new Event('online')) },
  { when: 'when its recorder answers again', happen: hurry },
  { when: 'by itself', happen: () => passTime(5000) },
])('what has failed comes $when', async ({ happen }) => {
  const { demo, camera, countRequests } = await startTestRoom();
  await demo.answer(PATH, { status: 503 });
  stopClock();
  render(<CameraThumbnail camera={camera(1)} />);
  passTime(150);
  // Both tries have to be made before the answers get better, or the second could bring the
  // picture without the event that is tested.
  await expect.poll(countRequests).toBe(2);
  await demo.release(PATH);
  // Every round causes the event again and then passes 150 ms, since a new asking waits for rest
  // before it sends its request.
  await expect
    .poll(() => {
      happen();
      passTime(150);
      return findShown();
    })
    .toBe(1);
});

test('asks for nothing while its place moves, and for nothing that has gone before it came to rest', async () => {
  const { camera, countRequests } = await startTestRoom();
  stopClock();
  const { redraw } = render(
    <div style={{ height: 50, overflow: 'auto' }}>
      <CameraThumbnail camera={camera(1)} />
      <div style={{ height: 1000 }} />
    </div>,
  );
  // Steps of 100 ms stay below the 150 ms of rest, and each scroll starts the wait again. So 500
  // ms pass without a request.
  for (let step = 1; step <= 5; step++) {
    passTime(100);
    // A scroll event on an element doesn't bubble. It is heard because untilAtRest listens on the
    // document in the capture phase, and it counts because this box contains the thumbnail.
    document.querySelector('[style*=overflow]')?.dispatchEvent(new Event('scroll'));
  }
  // Camera 1 leaves while it still waits, which aborts the wait. The single request is that of
  // camera 2.
  redraw(<CameraThumbnail camera={camera(2)} />);
  passTime(150);
  await expect.poll(countRequests).toBe(1);
});

test.each([
  { left: 'earlier in this run', keep: (key: string, picture: string) => thumbnailCache.keep(key, picture) },
  { left: 'by an earlier run', keep: (key: string, picture: string) => sessionStorage.setItem(key, picture) },
])('an old picture that was left $left stays until the present one has taken its place', async ({ keep }) => {
  const { demo, camera, countRequests } = await startTestRoom();
  const { redraw } = render(<CameraThumbnail camera={camera(2)} />);
  await expect.poll(findShown).toBe(2);
  // The key has to be the one that CameraThumbnail builds, with its default size of 48. A picture
  // of camera 2 serves as the old one, so that the pixels tell old from new.
  keep(`${camera(1).key}-48`, findPicture()?.src ?? ''); // what camera 1 saw before it was turned

  await demo.hold(PATH);
  stopClock();
  redraw(<CameraThumbnail camera={camera(1)} />);
  passTime(10 * 60_000);
  // A step of its own: a picture that turns old only in the step before starts its wait for rest
  // after that.
  passTime(150);
  await expect.poll(countRequests).toBe(2);
  expect(await findShown()).toBe(2);
  await demo.release(PATH);
  await expect.poll(findShown).toBe(1);

  // Camera 3 is gone before it came to rest and asks for nothing. Camera 1 now has a fresh picture
  // in the cache, so the count stays at 2.
  redraw(<CameraThumbnail camera={camera(3)} />);
  redraw(<CameraThumbnail camera={camera(1)} />);
  passTime(150);
  expect(await findShown()).toBe(1);
  expect(await countRequests()).toBe(2);
});

test('a damaged entry gives way to what the web service sends', async () => {
  const { camera } = await startTestRoom();
  const shown = camera(4);
  // The image fails to load, and its onError drops the picture. That makes it wanted again, and
  // the effect asks the web service.
  sessionStorage.setItem(`${shown.key}-48`, 'data:image/png;base64,AAAA');
  render(<CameraThumbnail camera={shown} />);
  await expect.poll(findShown).toBe(4);
});
