/*
 * Searches a camera's recordings for thumbnails and follows the session that such a search brings
 * along. The first test goes through its whole life: found, shown, kept, ended. The second covers
 * replies that give no usable search.
 */
import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

const { urls, ResponseStatus } = KZWEB2;

const succeeded = new ResponseStatus(true);

/**
 * The span is 150 seconds at an interval of 60, so pictures fall at 0, 60 and 120 seconds; one at
 * 180 would lie past the end. Hence the three frames expected below.
 */
const searchFrom = (camera: KZWEB2.Camera, start: Date) =>
  answerOf((callback) => camera.getThumbnailSearch(callback, start, new Date(+start + 150_000), 60));

test('a search has a picture for each interval, and a session that is kept and ended by itself', async () => {
  const { depot, fetchCamera, sentTo } = await startDepot();
  await answerOf((callback) => depot.login(callback, 'admin', 'harbour'));
  // Minute -60 is the start of the previous hour: 14:25 becomes 13:00. The span then lies in the
  // past and starts on a whole second.
  const start = new Date(new Date().setUTCMinutes(-60, 0, 0));
  const [, search] = await searchFrom(await fetchCamera('corridor'), start);
  if (!(search instanceof KZWEB2.ThumbnailSearch)) throw new Error('Nothing was found.');

  const { sessionId, framesInfo } = search;
  expect(await sentTo(urls.thumbnail)).toEqual([
    `GET s=0x2a&camera=1793&start=${search.start}&end=${search.end}&interval=60&output=json`,
  ]);
  expect(framesInfo).toMatchObject(
    [0, 1, 2].map((frameIndex) => ({
      sessionId,
      frameIndex,
      frameTimestamp: +start / 1000 + frameIndex * 60,
    })),
  );
  const picture = new Image();
  picture.src = framesInfo[2]?.getThumbnailImageUrl(160, 120, 5) ?? '';
  // Decoding rejects if the address yields no picture, so the size is compared for a picture that
  // has really loaded.
  await picture.decode();
  expect([picture.width, picture.height]).toEqual([160, 120]);

  expect(await answerOf((callback) => search.notifyUse(callback))).toEqual([succeeded]);
  expect(await answerOf((callback) => search.logout(callback))).toEqual([succeeded]);
  // The same call succeeded before the log-out, so its failure shows that the search's session has
  // ended. The depot's own session must survive this, which the next lines check.
  expect(await answerOf((callback) => search.notifyUse(callback))).toMatchObject([{ success: false }]);
  expect(await answerOf((callback) => depot.checkSession(callback))).toEqual([succeeded, true]);
  expect(depot).toMatchObject({ sessionId: '0x2a', username: 'admin' });
});

test('where nothing was recorded there is no search, and one without a session has failed', async () => {
  const { demo, fetchCamera, sentTo } = await startDepot();
  const corridor = await fetchCamera('corridor');
  const longAgo = new Date('2020-03-05T07:08:09Z');
  expect(await searchFrom(corridor, longAgo)).toEqual([succeeded, null]);
  // A search without frames is given to the caller as null, so nobody could end its session later.
  // It is logged out here without being asked.
  await demo.answer(urls.thumbnail, { body: { success: true, frames: '0', session_id: '0x3d' } });
  expect(await searchFrom(corridor, longAgo)).toEqual([succeeded, null]);
  await expect.poll(() => sentTo(urls.logout)).toEqual(['GET s=0x3d']);
  // Here there is a frame but no session id, which makes the search a failure and not an empty
  // result.
  await demo.answer(urls.thumbnail, { body: { success: true, frames: '1', frames_timestamps: [1] } });
  expect(await searchFrom(corridor, longAgo)).toEqual([new ResponseStatus(false, 'An error occurred.')]);
});
