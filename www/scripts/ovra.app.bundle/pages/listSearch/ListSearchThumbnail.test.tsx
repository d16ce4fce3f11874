/*
 * Tests the pictures of events in a browser against a demo recorder, whose request log tells what
 * was asked for and how often. findAlarms records the alarms, searches them and gives back the
 * thumbnails to render. The tests then hold back or spoil answers, take thumbnails off the screen
 * and put them back, and compare the log with the pictures on the page.
 */
import { expect, test } from 'vitest';
import type { Answer } from '../../../../../demo/steering';
import { addService } from '../../../../../test/browser/addService';
import { answerOf, resultsOf } from '../../../../../test/browser/answerOf';
import { startDemo } from '../../../../../test/browser/demo';
import { render } from '../../../../../test/browser/render';
import { showSearch } from '../../../../../test/browser/showSearch';
import * as KZWEB2 from '../../../api-v2';
import SearchActions from '../../actions/SearchActions';
import SearchStore from '../../stores/SearchStore';
import { Camera } from '../../types/Camera';
import { ListSearchThumbnail } from './ListSearchThumbnail';
import { listEntries } from './listEntries';

const PATH = KZWEB2.urls.metadata;
const FRAMES = { path: PATH, action: 'frame' };
const ALARM = 0x40;
const MINUTE = 60_000;
/**
 * A full minute about an hour ago, so that the recordings lie in the past: at 10:30:40 this gives
 * 9:30:00.
 */
const START = Math.floor(Date.now() / MINUTE - 60) * MINUTE;

/** A search that has found some alarms of nine seconds, one in each minute. */
async function findAlarms(count: number) {
  const demo = await startDemo({ recorders: ['testRoom'] });
  await demo.limitFormats('jpeg'); // comes in its full size, whatever is asked for
  const stretches = Array.from({ length: count }, (_, minute) => {
    const start = START + minute * MINUTE;
    // The 51 seconds up to the next alarm keep each one an entry of its own, since listEntries
    // joins stretches that are a second apart.
    return { start, end: start + 9000, flags: ALARM };
  });
  await demo.setRecordings('20', { camera: 1 }, stretches);

  const server = new KZWEB2.Server(addService(demo.url), 'Test Room', '20', false, '20');
  const [, cameras] = await answerOf<[KZWEB2.ResponseStatus, KZWEB2.Camera[]?, KZWEB2.Server?]>((callback) =>
    server.getCameras(callback),
  );
  // Ids are compared as text, so 1 and "1" both match the camera that has the recordings.
  const items = (cameras ?? []).filter(({ id }) => `${id}` === '1').map((source) => new Camera(source));
  const [start, end] = [new Date(START), new Date(START + count * MINUTE)];
  // Can be called again to put a new result for the same span into the store.
  const search = async () => {
    const [metadata] = await resultsOf<[KZWEB2.Metadata]>((callback) =>
      KZWEB2.getMetadata(
        callback,
        items.map(({ source }) => source),
        start,
        end,
      ),
    );
    showSearch({ items, start, end }, { nvr: { metadata, search: null } });
  };
  // Has to end before the entries are read from the store below.
  await search();

  // Made once, from the first search. A later search replaces the result in the store, but these
  // elements keep their entries.
  const thumbnails = listEntries(SearchStore.getMetadata()).map((entry) => (
    <ListSearchThumbnail key={entry.start.getTime()} item={entry} />
  ));
  /** The times that pictures were asked for. */
  const askedTimes = async () =>
    (await demo.requests(PATH)).flatMap(({ query }) => {
      // Requests of other kinds on the same path turn into an empty array, which flatMap drops.
      const { action, time } = Object.fromEntries(query);
      return action === 'frame' ? time : [];
    });
  return { demo, search, thumbnails, askedTimes };
}

const findPictures = () => [...document.querySelectorAll('img')];

test('shows the middle of an event as a whole, and asks for it once in a search', async () => {
  const { thumbnails, askedTimes, search } = await findAlarms(1);
  const { redraw } = render(thumbnails);
  await expect.poll(findPictures).toHaveLength(1);
  // The middle of 0 to 9000 ms is 4500 ms.
  expect(await askedTimes()).toEqual([KZWEB2.util.Date2IETF(new Date(START + 4500))]);
  const [picture] = findPictures();
  // Waits until the picture is decoded, as its natural size would be 0 before it has loaded.
  await picture?.decode();
  expect([picture?.naturalWidth, picture?.naturalHeight]).toEqual([64, 36]);

  // Taking the thumbnail away and putting it back draws the picture at once, without polling,
  // because it comes from the store.
  redraw(null);
  redraw(thumbnails);
  expect(findPictures()).toHaveLength(1);
  expect(await askedTimes()).toHaveLength(1);

  // A new search drops the stored pictures even for the same span, so the same thumbnail asks a
  // second time.
  await search();
  await expect.poll(askedTimes).toHaveLength(2);
  await expect.poll(findPictures).toHaveLength(1);
  // Ending the search takes away the picture of a thumbnail that is still on the screen.
  SearchActions.clearSearch();
  await expect.poll(findPictures).toEqual([]);
});

test.each<{ what: string; answer: Answer }>([
  { what: 'a failure', answer: { status: 500 } },
  { what: 'nothing recorded', answer: { status: 204 } },
  { what: 'an HTML page', answer: { body: '<h1>Log in</h1>' } },
  { what: 'half a picture', answer: { fault: 'cut' } },
])('$what leaves the placeholder, and is not asked for again', async ({ answer }) => {
  const { demo, thumbnails, askedTimes } = await findAlarms(5);
  await demo.answer(FRAMES, answer);
  render(thumbnails);
  // All five get their turn, so an answer without a picture does not block those that wait.
  await expect.poll(askedTimes).toHaveLength(5);
  // Without this wait, the missing pictures below would prove nothing, as the answers might still
  // be on their way.
  const isAnswered = async () => (await demo.requests(PATH)).every(({ endedAt }) => endedAt !== undefined);
  await expect.poll(isAnswered).toBe(true);
  // Had one event been tried twice among the first five requests, there would be four different
  // times.
  expect(new Set(await askedTimes()).size).toBe(5);
  expect(findPictures()).toEqual([]);
});

test('what has left the screen is asked for no more, and kept when it is on its way', async () => {
  const { demo, thumbnails, askedTimes } = await findAlarms(6);
  // No frame is answered until the release, so the number of requests shows how many are under way
  // at once: four of six.
  await demo.hold(FRAMES);
  const { redraw } = render(thumbnails);
  await expect.poll(askedTimes).toHaveLength(4);
  // Leaves the sixth alone on the screen. The first four are being loaded, while the fifth is
  // still waiting for its turn.
  redraw(thumbnails[5]);
  await demo.release(FRAMES);
  await expect.poll(findPictures).toHaveLength(1);
  // Four and the sixth make five: the fifth left before its turn and was never asked for.
  expect(await askedTimes()).toHaveLength(5);
  // The first four come back and show what their old requests brought, so the log does not grow.
  redraw(thumbnails.slice(0, 4));
  await expect.poll(findPictures).toHaveLength(4);
  expect(await askedTimes()).toHaveLength(5);
});
