/*
 * Checks what a panel shows in place of its video or over it, by rendering the content and reading
 * it back as a short phrase of colours, icon names and words. The colours come from computed
 * styles, so the style sheets are tested along with the choice of content. Before each test a
 * search from 10 to 14 o'clock is put into the stores, which the explanations of missing
 * recordings read. Tests that need another time or result change that state before they render.
 */
import { PlaybackState } from '@brinmoor/renderer';
import type { ReactElement } from 'react';
import { beforeEach, expect, test } from 'vitest';
import { render } from '../../../../../test/browser/render';
import { showSearch } from '../../../../../test/browser/showSearch';
import * as KZWEB2 from '../../../api-v2';
import SearchActions from '../../actions/SearchActions';
import { Icons } from '../../common/icons/Icons';
import { RequestStatusTypes } from '../../libs/RequestStatusTypes';
import { Camera } from '../../types/Camera';
import { liveSourcePanelContent, liveStreamPanelContent, searchSourcePanelContent } from './panelContents';

const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.example/'), 'Gate', '1');
const camera = new Camera(new KZWEB2.Camera(server, 7));
/**
 * The flag is set on the recorder's camera before it is wrapped, because that is where the panel
 * contents look for it.
 */
const disabled = new Camera(Object.assign(new KZWEB2.Camera(server, 8), { disabled: true }));

/**
 * Turns the table of icons round, as an icon is found in the page by its glyph, which is its text.
 */
const iconNames = Object.fromEntries(Object.entries(Icons).map(([name, glyph]) => [glyph, name]));

/**
 * Keys are written as `getComputedStyle` returns them. A transparent background is called "video",
 * since the video shows through it.
 */
const colours: Record<string, string> = {
  'rgb(255, 255, 255)': 'white',
  'rgb(0, 0, 0)': 'black',
  'rgba(0, 0, 0, 0)': 'video',
  'rgb(255, 0, 0)': 'red',
  'rgb(176, 176, 176)': 'grey',
  'rgb(109, 109, 109)': 'dark',
};

/** Such as "red on black: videoOff Network error". */
function describe(content: ReactElement): string {
  const { container } = render(
    <div style={{ position: 'relative', width: 200, height: 100 }}>{content}</div>,
  );
  // The first child is the sized box from above, and the layer to be described is inside it.
  const layer = container.firstElementChild?.firstElementChild;
  if (!layer) return 'nothing';
  const { color, backgroundColor } = getComputedStyle(layer);
  // The dots of a spinner have no text, so it is known by its class. Text that is no glyph is kept
  // as it stands.
  const parts = [...layer.children].map(({ textContent, className }) =>
    className.includes('spinner') ? 'spinner' : (iconNames[textContent ?? ''] ?? textContent),
  );
  // A colour missing from the table reads "undefined", which matches no expected phrase.
  return `${colours[color]} on ${colours[backgroundColor]}: ${parts.join(' ')}`;
}

test.each([
  { what: 'an empty panel', camera: undefined, shown: 'dark on white: add' },
  { what: 'an empty panel of the scroll view', isList: true, shown: 'white on black: add' },
  { what: 'a camera that is switched off', camera: disabled, shown: 'grey on black: videoOff' },
  { what: 'a camera out of reach', camera, shown: 'red on black: videoOff Network error' },
])('on the live page, $what is "$shown"', ({ camera: shown, isList, ...expected }) => {
  expect(describe(liveSourcePanelContent(shown, isList))).toBe(expected.shown);
});

/**
 * In UTC, so that the hours don't depend on the time zone of the machine.
 */
const at = (hour: number) => new Date(Date.UTC(2026, 2, 7, hour));
beforeEach(() => showSearch({ items: [camera], start: at(10), end: at(14) }));

const { pending, failed, timedOut, noResults, succeeded } = RequestStatusTypes;

// A missing camera is considered first, then one that is switched off, and only then the state: a
// disabled camera shows no spinner even while the search is pending. After a success the layer is
// empty, hence nothing after the colon.
test.each([
  { state: pending, camera, shown: 'white on black: spinner Fetching search results' },
  { state: pending, camera: undefined, shown: 'dark on white: spinner Fetching search results' },
  { state: pending, camera: disabled, shown: 'grey on black: videoOff' },
  { state: noResults, camera: undefined, shown: 'dark on white: videoOff' },
  { state: noResults, camera, shown: 'white on black: videoNone No Video Available' },
  { state: failed, camera, shown: 'red on black: error' },
  { state: timedOut, camera, shown: 'red on black: error' },
  { state: succeeded, camera, shown: 'dark on white: ' },
])('on the search page, the state $state of $camera.key is "$shown"', ({ state, camera: item, shown }) => {
  expect(describe(searchSourcePanelContent(item, state))).toBe(shown);
});

const BUFFERING = 'white on video: spinner Video is buffering';

// `search` is given only where a recording is explained otherwise than live video. The last state
// is none that the code knows: live, that is an unknown error, while a recording gets an empty
// layer.
test.each<{ state: PlaybackState; live: string; search?: string }>([
  { state: PlaybackState.awaiting, live: BUFFERING },
  { state: PlaybackState.noVideo, live: BUFFERING },
  { state: PlaybackState.retrievalError, live: 'white on video: videoNone Network error' },
  { state: PlaybackState.timeout, live: 'white on video: videoNone Timed out retrieving video' },
  {
    state: PlaybackState.noVideoAvailable,
    live: 'white on video: videoNone Timed out retrieving video',
    search: 'white on video: videoNone No Video Available',
  },
  { state: PlaybackState.sourcesExhausted, live: 'red on video: videoNone Cannot find video source' },
  {
    state: PlaybackState.noSource,
    live: 'white on video: error No Video Available',
    search: 'white on video: videoNone No Video Available',
  },
  {
    state: 'new' as PlaybackState,
    live: 'white on video: error Unknown error',
    search: 'white on video: ',
  },
])('over the video, the state "$state" is "$live"', ({ state, live, search = live }) => {
  expect([undefined, camera].map((searched) => describe(liveStreamPanelContent(state, searched)))).toEqual([
    live,
    search,
  ]);
});

// Twelve lies within the searched hours, so nothing was recorded then. Nine and fifteen lie
// outside them for every camera, so "Play" is offered as a way to search there.
test.each([
  { what: 'in a gap of what was searched', time: at(12), shown: 'videoNone No Video Available' },
  { what: 'before the search', time: at(9), shown: 'search Time not searched. "Play" searches there.' },
  { what: 'after the search', time: at(15), shown: 'search Time not searched. "Play" searches there.' },
])('a panel without a picture tells apart where nothing was recorded: $what', ({ time, shown }) => {
  SearchActions.setTime(time);
  const { noVideoAvailable, noSource } = PlaybackState;
  expect(describe(searchSourcePanelContent(camera, noResults))).toBe(`white on black: ${shown}`);
  // Both states must give the same explanation as the panel without video, since all of them leave
  // it to `NothingFound`.
  for (const state of [noVideoAvailable, noSource])
    expect(describe(liveStreamPanelContent(state, camera))).toBe(`white on video: ${shown}`);
});

test('no panel says that "Play" searches where it plays what another camera has', () => {
  const source = new KZWEB2.Camera(server, 9);
  // It begins within the search and lasts until 16, so at 15 the other camera has something to
  // play although the search ended at 14.
  const recording = new KZWEB2.MetadataItem(at(10), at(16), ['freeRun']); // goes on after the search
  const metadata = new KZWEB2.Metadata([new KZWEB2.MetadataInformation(source, [recording])]);
  const items = [camera, new Camera(source)];
  // Replaces the search that was set up before the test, which had one camera and no such
  // recording.
  showSearch({ items, start: at(10), end: at(14) }, { nvr: { metadata, search: null } });
  SearchActions.setTime(at(15));
  expect(describe(searchSourcePanelContent(camera, noResults))).toBe(
    'white on black: search Time not searched',
  );
});
