/*
 * Searches are played against a demo server whose pictures carry their own frame number, so a test
 * can read from the pixels which moment a panel really shows. `showPanels` connects, prepares the
 * recordings, searches an hour and draws the panels; a test then jumps or drags in time and polls
 * `getShown` until the expected numbers are there. `numberAt` gives the number that belongs to a
 * time. Delays, failures and stopped retrievals are set on the demo server in between, to see that
 * no panel passes off another moment's picture as the one asked for.
 */
import { type Frame, PLAYBACK_ENGINES, RendererContextWrapper } from '@brinmoor/renderer';
import { range } from 'es-toolkit';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { ARCHIVE_ACCOUNT, ARCHIVE_PATH } from '../../../../demo/archive/account';
import { CLIP_DURATION } from '../../../../demo/clips/clips';
import { frameNumberAt, readFrameNumber } from '../../../../demo/frameNumbers';
import type { Answer, LoggedRequest } from '../../../../demo/steering';
import { resultsOf } from '../../../../test/browser/answerOf';
import { render } from '../../../../test/browser/render';
import { connectToDemo, searchRecordings } from '../../../../test/browser/searchRecorder';
import * as KZWEB2 from '../../api-v2';
import FrameActions from '../actions/FrameActions';
import PanelActions from '../actions/PanelActions';
import SearchActions from '../actions/SearchActions';
import { appFlux } from '../libs/appFlux';
import { useStores } from '../libs/useStores';
import FrameStore from '../stores/FrameStore';
import PanelStore from '../stores/PanelStore';
import SearchStore from '../stores/SearchStore';
import { ArchiveCamera } from '../types/ArchiveCamera';
import { type ArchiveTarget, ArchiveTargetType } from '../types/ArchiveTarget';
import { Camera } from '../types/Camera';
import { CameraSourceTypes } from '../types/CameraSourceTypes';
import { getServerKey } from '../types/StoreUtils';
import { beginDrag, dragToTime, endDrag, goToTime } from '../utils/search/goToTime';
import { SearchPanelGroup } from './SearchPanelGroup';
import { selectSource } from './selectSource';

const { urls } = KZWEB2;
/**
 * The expected numbers are worked out with this rate, so it has to be that of the demo's pictures.
 */
const FRAME_RATE = 15;
const RECORDER = 20;
/**
 * Single pictures and metadata share a path; only the action tells them apart.
 */
const STILLS = { path: urls.metadata, action: 'frame' };

/** Seconds into an hour not long ago, of which the last ten in each ten minutes are missing on the recorder. */
const HOUR = new Date().setUTCHours(new Date().getUTCHours() - 2, 0, 0, 0);
/**
 * Rounded to whole milliseconds, as a Date drops fractions: a product that falls just short of
 * 1800999 would otherwise lose one.
 */
const at = (seconds: number) => new Date(HOUR + Math.round(seconds * 1000));

/** The one that has digital-PTZ views. */
const FISHEYE = 16;

/**
 * A view has an id of its own and points to the camera whose picture it takes a part of. It is a
 * clone, so the camera itself stays as it is.
 */
const viewOf = (sourceCamera: KZWEB2.Camera) =>
  Object.assign(sourceCamera.cloneCamera(), {
    id: 9001,
    sourceCamera,
    ptzType: KZWEB2.ptzTypes.digital,
    digitalPtzType: 'panorama',
    digitalPtzView: new KZWEB2.DigitalPtzView('panorama'),
  });

/**
 * Searches some cameras whose frames are numbered, and shows the panels of the search. With a copy in the cloud, camera 1
 * has 400 seconds on its recorder, and the clips from 300 to 600 there.
 */
async function showPanels({
  count = 1,
  inCloud = false,
  isView = false,
  hasVideoNow = true,
  version = '24.9.1.0',
  retrievalTime = 0,
} = {}) {
  const options = { version, retrievalTime, noFrame: 'mixed' } as const;
  const { demo, url, server, cameras } = await connectToDemo({ recorders: ['testRoom'], ...options });
  if (inCloud) {
    // Thirty clips of ten seconds: part 30 begins at 300, and part 59 ends at 600.
    const clips = range(30, 60).map((part) => ({ start: +at(10 * part), end: +at(10 * part + 10) }));
    const camera = isView ? FISHEYE : 1;
    await demo.setClips(RECORDER, camera, clips);
    // From 300 to 400 both places have the video; before that only the recorder has it, and after
    // that only the cloud.
    await demo.setRecordings(RECORDER, { camera }, [{ start: +at(0), end: +at(400), flags: 0 }]);
    server.loginRequired = true; // no search takes copies along from a recorder that is open to all
    await resultsOf((callback) => server.login(callback, 'tester', 'pattern'));
  }
  const searched = isView ? cameras.filter(({ id }) => `${id}` === `${FISHEYE}`) : cameras.slice(0, count);
  const items = searched.map((source) => {
    // This is what the camera reports now. The panels of a search must not go by it, and one test
    // sets it to false to prove that.
    source.video = hasVideoNow;
    const copy = ArchiveCamera.fromCamera(source, { id: 1 });
    const shown = isView ? viewOf(source) : source;
    // The copy goes along as a further source of the same camera, so one panel can change between
    // recorder and cloud.
    return new Camera(shown, inCloud && copy ? [new Camera(copy)] : []);
  });
  const search = { enabled: true, address: `${url}${ARCHIVE_PATH}`, username: ARCHIVE_ACCOUNT.email };
  const archiveTarget: ArchiveTarget = {
    id: 1,
    serverKey: getServerKey(server),
    type: ArchiveTargetType.cloud,
    enabled: true,
    config: { search: { ...search, password: ARCHIVE_ACCOUNT.password } },
  };

  // The search is awaited before anything is drawn, and a target is passed only where there are
  // clips to find.
  await searchRecordings({ items, start: at(0), end: at(3600), ...(inCloud && { archiveTarget }) });
  render(
    <RendererContextWrapper playbackEngines={[...PLAYBACK_ENGINES]} onSelectSource={selectSource}>
      <div style={{ width: 800, height: 600 }}>
        <Panels />
      </div>
    </RendererContextWrapper>,
  );
  return { demo, slots: range(count) };
}

function Panels() {
  const metadata = useStores(() => SearchStore.getMetadata() ?? undefined);
  return <SearchPanelGroup id="search" range={{ start: at(0), end: at(3600) }} metadata={metadata} />;
}

/**
 * The pixels are read back for each comparison, and the option has the browser keep the canvas
 * where that is quick. Its size is the one that `numberOn` reads.
 */
const reader = new OffscreenCanvas(320, 180).getContext('2d', { willReadFrequently: true });
function numberOn(frame: Frame): number {
  if (!reader) throw new Error('Pixels cannot be read.');
  frame.drawOn(reader);
  return readFrameNumber(reader.getImageData(0, 0, 320, 180));
}

/** What each panel shows now: the number of its picture, or nothing where it is black. */
const getShown = (slots: readonly number[]) =>
  slots.map((slot) => {
    const frame = FrameStore.getFrameForSlot('search', slot);
    return frame && numberOn(frame);
  });

const numberAt = (time: Date) => frameNumberAt(time.getTime(), FRAME_RATE);

/** How many requests were under way at the same time, at most. */
const countTogether = (requests: readonly LoggedRequest[]): number =>
  Math.max(
    0,
    ...requests.map(
      ({ time }) =>
        requests.filter((other) => other.time <= time && time < (other.endedAt ?? Number.POSITIVE_INFINITY))
          .length,
    ),
  );

test('after each drag all panels show the frame of the time, however late the pictures come', async () => {
  const { demo, slots } = await showPanels({ count: 6 });
  for (const slot of slots) {
    const camera = slot + 1;
    // The delays run against each other: the first camera has its stills after 50 ms and its video
    // after 400, the sixth its stills after 400 and its video after 100. So the panels never get
    // their pictures in step.
    await demo.delay({ ...STILLS, camera }, 50 + 70 * slot);
    await demo.delay({ path: urls.searchVideo, camera }, 400 - 60 * slot);
  }
  const mismatches: unknown[] = [];
  // Each frame that is reported is checked against the time reported with it, also those in the
  // midst of a drag, which the polling below would miss.
  const compare = ({ frame, time }: { frame: Frame; time: Date }) => {
    if (numberOn(frame) !== numberAt(time)) mismatches.push({ shown: numberOn(frame), time });
  };
  onTestFinished(appFlux.listenTo(FrameActions.setFrame, compare));

  // The times lie within a second, on whole ones and close to a gap: 588.7 is just before the one
  // from 590 to 600, 1800.999 just after the one from 1790 to 1800, and 1795 inside it, where the
  // panels have to be black.
  for (const rest of [301.37, 42, 1795, 1800.999, 588.7, 42.05]) {
    beginDrag();
    // Twenty steps back, a second in each animation frame: for 42 they go from 61 down to 42.
    for (const part of range(1, 21)) {
      dragToTime(at(rest + 20 - part));
      await new Promise(requestAnimationFrame);
    }
    dragToTime(at(rest));
    endDrag();
    // Not polled: the store must hold the exact time as soon as the drag ends, before the pictures
    // have come.
    expect(SearchStore.getShownTime()).toEqual(at(rest));
    await expect
      .poll(() => getShown(slots))
      .toEqual(slots.map(() => (rest === 1795 ? undefined : numberAt(at(rest)))));
    expect(PanelStore.getPlaybackSpeed('search')).toBe(0);
  }
  expect(mismatches).toEqual([]);

  const asked = await demo.requests(urls.metadata);
  const stills = asked.filter(({ query }) => query.some(([, value]) => value === 'frame'));
  // More stills than panels, so the limits below are tested on a drag that did ask again and
  // again.
  expect(stills.length).toBeGreaterThan(slots.length);
  // It is enough to count at the start of each request, since the number under way can only rise
  // there. One without an end counts as still under way.
  expect(countTogether(stills)).toBeLessThanOrEqual(4);
  const ofCamera = (id: number) =>
    stills.filter(({ query }) => query.some(([name, value]) => name === 'camera' && value === `${id}`));
  // A camera is asked for its next still only when the last one has ended; otherwise an old answer
  // could overtake a newer one.
  expect(Math.max(...slots.map((slot) => countTogether(ofCamera(slot + 1))))).toBe(1);
});

test('what the web service has yet to fetch is awaited, and missing only once nothing more can come', async () => {
  const { demo, slots } = await showPanels({ count: 2, retrievalTime: 4000 });
  goToTime(at(1700), 0);
  await expect.poll(() => page.getByText('Video is buffering').elements()).toHaveLength(2);
  // The same panels that said they were buffering have to fill by themselves once the recording
  // has been fetched; nothing is asked for again here.
  await expect.poll(() => getShown(slots)).toEqual(slots.map(() => numberAt(at(1700))));

  await demo.stopRetrieval(0.5, 'errorSpace');
  // 3500 lies in the second half of the hour, which is not fetched any more.
  goToTime(at(3500), 0);
  await expect.poll(() => page.getByText('Video is buffering').elements()).toHaveLength(2);
  // Until the status is asked for, the panels cannot know that the retrieval has ended, and go on
  // waiting. The answer turns waiting into missing.
  SearchActions.getStatus(SearchStore.getSearch());
  await expect.poll(() => page.getByText('No Video Available').elements()).toHaveLength(2);
});

test('what has no video now plays its recordings, and where nothing was recorded a panel is black and says so, while dragging and at rest', async () => {
  const { slots } = await showPanels({ hasVideoNow: false });
  goToTime(at(100), 0);
  await expect.poll(() => getShown(slots)).toEqual([numberAt(at(100))]);
  beginDrag();
  dragToTime(at(100));
  // 595 lies in the gap from 590 to 600. The drag starts from a time with a picture, so the panel
  // has to drop that one and not merely stay empty.
  dragToTime(at(595));
  const isEmpty = () => document.body.textContent?.includes('No Video Available') && !getShown(slots)[0];
  await expect.poll(isEmpty).toBe(true);
  endDrag();
  await expect.poll(isEmpty).toBe(true);
  const name = PanelStore.getCameraForSlot('search', 0)?.camera.name;
  expect(page.getByRole('button', { name, exact: true }).elements()).toHaveLength(1); // no word of the live picture
  // A second past the gap, the picture must return and the words must go.
  goToTime(at(601), 0);
  await expect.poll(() => getShown(slots)).toEqual([numberAt(at(601))]);
  await expect.poll(() => document.body.textContent).not.toContain('No Video Available');
});

test.each<{ answer: Answer; said: string }>([
  { answer: { status: 503 }, said: 'Cannot find video source' },
  { answer: { fault: 'silence' }, said: 'Video is buffering' },
])('without an answer but $answer, no panel shows the picture of another time', async ({ answer, said }) => {
  const { demo, slots } = await showPanels();
  goToTime(at(100), 0);
  await expect.poll(() => getShown(slots)).toEqual([numberAt(at(100))]);
  beginDrag();
  dragToTime(at(100));
  dragToTime(at(301));
  await expect.poll(() => getShown(slots)).toEqual([numberAt(at(301))]);
  // Video and stills are both cut off, so neither can stand in for the other.
  for (const path of [urls.searchVideo, urls.metadata]) await demo.answer(path, answer);
  dragToTime(at(301.4));
  endDrag();
  await expect.element(page.getByText(said)).toBeVisible();
  expect(getShown(slots)).toEqual([numberAt(at(301))]); // the last still is of that very second

  goToTime(at(400), 0);
  // Unlike the still of 301 before, a picture of another second may not stay: the panel turns
  // black although nothing has come to replace it.
  await expect.poll(() => getShown(slots)).toEqual([undefined]);
  await expect.element(page.getByText(said)).toBeVisible();
  // Only the video is answered again, and a new time is asked for, so the panel has to recover
  // from the failure at 400.
  await demo.release(urls.searchVideo);
  goToTime(at(401), 0);
  await expect.poll(() => getShown(slots)).toEqual([numberAt(at(401))]);
});

test('an older web service rests on the frame of the time, and on none before it', async () => {
  const { demo, slots } = await showPanels({ version: '9.6.0.0' });
  // It seeks by whole seconds, and plays on until it is told to stop.
  const expectTimeShown = async (from: Date) => {
    // This comes first because the picture from before the jump could also match the store's time
    // for a moment. A panel without a picture does not pass either.
    await expect.poll(() => getShown(slots)[0]).toBeGreaterThanOrEqual(numberAt(from));
    await expect.poll(() => getShown(slots)).toEqual([numberAt(SearchStore.getTime() ?? at(0))]);
  };
  goToTime(at(100), 0);
  await expectTimeShown(at(100));
  // Gathers the number of every frame reported from here on, also of those that are gone before a
  // poll could see them.
  const shown = new Set<number>();
  onTestFinished(appFlux.listenTo(FrameActions.setFrame, ({ frame }) => void shown.add(numberOn(frame))));
  // The service is slow to begin anew, which leaves time for playback at the former place to show
  // itself.
  await demo.delay(urls.search, 300);
  beginDrag();
  dragToTime(at(100));
  dragToTime(at(301));
  await expect.poll(() => getShown(slots)).toEqual([numberAt(at(301))]);
  dragToTime(at(320.4));
  endDrag();
  // 320.4 was asked for, and the service begins at the whole second before it.
  await expectTimeShown(at(320));
  // Nothing older than the still of 301 was reported, so the playback from 100 did not come
  // through while the new one was awaited.
  expect(Math.min(...shown)).toBe(numberAt(at(301)));
});

// 100 is on the recorder alone, 500 and 450.5 are in the cloud alone, and 350 is in both, so only
// there does the preference decide. A view takes 350 from the recorder even when the cloud is
// preferred.
test.each([
  { of: 'a camera', preferred: CameraSourceTypes.nvr, fromCloud: [500, 450.5] },
  { of: 'a camera', preferred: CameraSourceTypes.cloudArchive, fromCloud: [350, 500, 450.5] },
  { of: 'a view', isView: true, preferred: CameraSourceTypes.cloudArchive, fromCloud: [500, 450.5] },
])(
  'with $preferred preferred, the seconds $fromCloud of $of come from the cloud, also while dragging',
  async ({ preferred, isView, fromCloud }) => {
    PanelActions.setPreferredSource(preferred);
    // The preference is kept in a store that later tests share.
    onTestFinished(() => PanelActions.setPreferredSource(CameraSourceTypes.nvr));
    const { demo, slots } = await showPanels({ inCloud: true, isView });
    // The pictures of a clip are numbered from its own start, hence the remainder. The number thus
    // tells the source as well as the time.
    const numberOf = (seconds: number) =>
      fromCloud.includes(seconds)
        ? frameNumberAt(at(seconds).getTime() % CLIP_DURATION, FRAME_RATE)
        : numberAt(at(seconds));
    for (const seconds of [100, 350, 500]) {
      goToTime(at(seconds), 0);
      await expect.poll(() => getShown(slots)).toEqual([numberOf(seconds)]);
    }
    beginDrag();
    dragToTime(at(500));
    // From 500 to 350 and back, so the source may have to change in the middle of a drag.
    for (const seconds of [350, 500]) {
      dragToTime(at(seconds));
      await expect.poll(() => getShown(slots)).toEqual([numberOf(seconds)]);
    }
    dragToTime(at(450.5));
    endDrag();
    await expect.poll(() => getShown(slots)).toEqual([numberOf(450.5)]);
    // The second 100 exists only on the recorder, so its video must have been asked for at least
    // once.
    expect(await demo.requests(urls.searchVideo)).not.toHaveLength(0);
  },
);
