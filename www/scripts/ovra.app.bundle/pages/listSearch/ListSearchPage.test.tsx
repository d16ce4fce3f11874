import { Clock } from '@brinmoor/recordings';
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { render } from '../../../../../test/browser/render';
import { createSearchResult, showSearch } from '../../../../../test/browser/showSearch';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import SearchActions from '../../actions/SearchActions';
import { type Inquiry, inquire } from '../../libs/search/Coverage';
import { Metadata } from '../../libs/search/Metadata';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { ModalContainer } from '../../modals/ModalContainer';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import SearchStore from '../../stores/SearchStore';
import { ArchiveCamera } from '../../types/ArchiveCamera';
import { AudioDevice } from '../../types/AudioDevice';
import { Camera, recorderCameraOf } from '../../types/Camera';
import type { SearchItem } from '../../types/SearchItem';
import { ListSearchPage } from './ListSearchPage';

const [ALARM, MOTION] = [0x40, 0x80];
const START = Date.UTC(2026, 2, 7, 12);
const at = (seconds: number) => new Date(START + seconds * 1000);

type Recorded = { name: string; stretches: readonly (readonly [type: number, start: number, end: number])[] };

const gate: Recorded = {
  name: 'Gate',
  stretches: [
    [MOTION, 0, 20],
    [ALARM, 60, 65.5],
  ],
};
const yard: Recorded = { name: 'Yard', stretches: [[MOTION, 30, 90]] };

beforeEach(() => ApplicationActions.resetAllData());

const createServer = () => new KZWEB2.Server(addService('https://gate.example'), 'Gate', '1');

/** The page for what cameras have recorded, without any web service. */
function showEvents(...cameras: readonly Recorded[]): readonly SearchItem[] {
  const server = createServer();
  const found = cameras.map(({ name, stretches }, id) => {
    const items = stretches.map(([type, start, end]) => new KZWEB2.MetadataItem(at(start), at(end), type));
    return new KZWEB2.MetadataInformation(new KZWEB2.Camera(server, id, 0, name), items);
  });
  const items = found.flatMap(({ instance }) => (instance ? new Camera(instance) : []));
  const nvr = { metadata: new KZWEB2.Metadata(found), search: null };
  showSearch({ items, start: at(0), end: at(3600), clock: new Clock(5.5) }, { nvr });
  renderPage();
  return items;
}

const renderPage = () =>
  render(
    <>
      <div style={{ height: 600 }}>
        <ListSearchPage />
      </div>
      <ModalContainer />
    </>,
  );

/** The first line of each row, in their order. */
const listed = () =>
  page
    .getByRole('listitem')
    .elements()
    .map((row) => row.querySelector('button')?.textContent);
const button = (name: string) => page.getByRole('button', { name, exact: true });

test('a row tells an event in the zone of the search, and a tap plays it', async () => {
  showEvents(gate);
  await expect
    .element(button('Gate (Alarm)'))
    .toHaveAccessibleDescription('Start: 03/07/2026 05:31:00 PM End: 03/07/2026 05:31:05 PM Duration: 5.5s');

  await button('Gate (Alarm)').click();
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe('search');
  expect(SearchStore.getTime()).toEqual(at(60));
  expect(PanelStore.getPlaybackSpeed(PanelGroupTypes.search)).toBe(1);
});

test('"Timeline Search" leads back to the video, which is still paused where it was', async () => {
  showEvents(gate);
  SearchActions.setTime(at(30));
  PanelActions.setPlaybackSpeed(PanelGroupTypes.search, 0);
  ApplicationActions.changePage('listSearch');
  await button('Timeline Search').click();
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe('search');
  expect([SearchStore.getTime(), PanelStore.getPlaybackSpeed(PanelGroupTypes.search)]).toEqual([at(30), 0]);
});

test('an event that has begun before the search is played from where that begins', async () => {
  showEvents({ name: 'Gate', stretches: [[MOTION, -30, 20]] });
  await button('Gate (Motion)').click();
  expect(SearchStore.getTime()).toEqual(at(0));
});

test('the dialog chooses types and the order while the list follows, and the tool bar turns it around', async () => {
  showEvents(gate, yard);
  await expect.poll(listed).toEqual(['Gate(Motion)', 'Yard(Motion)', 'Gate(Alarm)']);

  await button('Result Filters').click();
  await page.getByRole('checkbox', { name: 'Alarm' }).click();
  await expect.poll(listed).toEqual(['Gate(Motion)', 'Yard(Motion)']);
  await expect.element(page.getByText('Displaying 2 of 3 events.')).toBeVisible();
  await page.getByRole('dialog').getByRole('button', { name: 'Sort' }).click();
  await page.getByRole('option', { name: 'Duration' }).click();
  await button('Close').click();
  await button('Sort').click();
  await expect.poll(listed).toEqual(['Yard(Motion)', 'Gate(Motion)']);
  await expect.element(button('Sorting By: duration')).toBeVisible();

  await userEvent.fill(page.getByRole('textbox'), 'yard (motion) start: 03');
  await expect.poll(listed).toEqual(['Yard(Motion)']);
  await expect.element(page.getByRole('status')).toHaveTextContent('Displaying 1 of 3 events.');
});

test('a name of any length and kind leaves the type in sight', async () => {
  await page.viewport(390, 844);
  showEvents({ ...gate, name: `<b>$&{0}</b>${'W'.repeat(500)}` });
  const type = page.getByText('(Alarm)');
  await expect.element(type).toBeVisible();
  expect(type.element().getBoundingClientRect().right).toBeLessThan(390);
  expect(listed()[0]).toContain('<b>$&{0}</b>WWW');
});

const camera = () => new Camera(new KZWEB2.Camera(createServer(), 1, 0, 'Gate'));
const microphone = () => new AudioDevice(new KZWEB2.AudioDevice(createServer(), '1', 'Yard'));

test.each([
  { what: 'a camera', items: () => [camera()] },
  { what: 'sound alone', items: () => [microphone()] },
])('a search of $what without events says so, until it has ended', async ({ items }) => {
  showSearch({ items: items(), start: at(0), end: at(60) });
  renderPage();
  await expect.element(page.getByText(/no events available/)).toBeVisible();
  SearchActions.clearSearch();
  await expect.element(page.getByText('No Available Items')).toBeVisible();
});

test('while somebody is silent, or refuses, who may know of more, no list passes for whole, nor for an empty one', async () => {
  const span = { start: at(0), end: at(60) };
  const searched = camera();
  const source = recorderCameraOf(searched);
  if (source) source.server.macAddress = '00-16-3E-00-00-01';
  const archived = source && ArchiveCamera.fromCamera(source, { id: 1 });
  if (!archived) throw new Error('The camera has no copy.');
  const copy = new Camera(archived);
  const tell = (item: Camera, ...inquiries: Inquiry[]) => {
    const request = { items: [item], ...span };
    const model = Metadata.fromSourceData(span.start, span.end, [item], null, null, inquiries);
    SearchActions.getSearch(request);
    SearchActions.searchRetrieved({ ...createSearchResult(request), model });
  };
  const [answered, cloud] = [inquire('recorder', span), inquire('cloud', span)];
  renderPage();
  for (const [reason, show] of [
    ['The server does not answer.', () => tell(searched, inquire('recorder', span, [searched]), cloud)],
    ['The server does not answer.', () => tell(copy, answered, cloud)],
    ['The cloud archive does not answer.', () => tell(searched, answered, inquire('cloud', span, [copy]))],
    [
      'The cloud archive cannot be searched.',
      () => tell(searched, answered, inquire('cloud', span, [], [copy])),
    ],
  ] as const) {
    show();
    await expect.element(page.getByText(reason)).toBeVisible();
    expect(page.getByText('No available events').elements()).toEqual([]);
    tell(searched, answered, cloud);
    await expect.element(page.getByText('No available events')).toBeVisible();
    expect(page.getByText(reason).elements()).toEqual([]);
  }
});
