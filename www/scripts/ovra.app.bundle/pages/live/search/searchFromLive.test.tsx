/*
 * Drives the search from the live page through its real buttons, checkboxes and stores, and checks
 * the actions that come out. The tests cover the three ways it can go: one recorder is searched at
 * once, several make the user choose, and a choice without a set duration leads to the page for
 * setting up a search. Each test fills the panel group through actions and then reads the request
 * from the payload of the next matching action.
 */
import { RendererContextWrapper } from '@brinmoor/renderer';
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addService } from '../../../../../../test/browser/addService';
import { nextAction } from '../../../../../../test/browser/nextAction';
import { render } from '../../../../../../test/browser/render';
import * as KZWEB2 from '../../../../api-v2';
import ApplicationActions from '../../../actions/ApplicationActions';
import ArchiveActions from '../../../actions/ArchiveActions';
import HostDeviceActions from '../../../actions/HostDeviceActions';
import PanelActions from '../../../actions/PanelActions';
import SearchActions, { type SearchRequest } from '../../../actions/SearchActions';
import SearchSelectionActions from '../../../actions/SearchSelectionActions';
import ServerActions from '../../../actions/ServerActions';
import ServiceActions from '../../../actions/ServiceActions';
import { PageTypes } from '../../../libs/PageTypes';
import { PanelSelectionTypes } from '../../../libs/video/PanelSelectionTypes';
import { LivePanelGroup } from '../../../panels/LivePanelGroup';
import ApplicationStore from '../../../stores/ApplicationStore';
import PanelStore from '../../../stores/PanelStore';
import { type ArchiveTarget, ArchiveTargetType } from '../../../types/ArchiveTarget';
import { Camera } from '../../../types/Camera';
import { getServerKey } from '../../../types/StoreUtils';
import { LiveFooter } from '../LiveFooter';
import { SearchSelectionToolbar } from '../toolbars/SearchSelectionToolbar';
import { SearchButton } from './SearchButton';

const id = 'live';
const HOUR = 3_600_000;

/** A recorder with as many cameras as are asked for, and a microphone. */
function createRecorder(name: string) {
  const service = addService(`https://${name.toLowerCase()}.example`);
  const server = new KZWEB2.Server(service, name, '1');
  server.macAddress = '00-16-3E';
  const createCamera = (index: number) => {
    // The name carries the recorder and the number, as in "Gate 2", which is what the requests are
    // checked against. Each call builds a new camera, even for the same number.
    const source = new KZWEB2.Camera(server, index, 0, `${name} ${index}`);
    source.video = true;
    return new Camera(source);
  };
  return { server, service, createCamera, microphone: new KZWEB2.AudioDevice(server, 'mic', 'Intercom') };
}

/**
 * Exact, since "Search" would otherwise match "Start Search" as well.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const box = (name: string) => page.getByRole('checkbox', { name });
const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;
/**
 * Undefined when no selection is going on, which differs from the empty list of a selection with
 * nothing ticked.
 */
const getTicked = () => PanelStore.getSelection(id, PanelSelectionTypes.search)?.slots;
/**
 * The slot is the place in the array, so the numbers that getTicked returns point into the list
 * given here.
 */
const setCameras = (cameras: readonly Camera[]) =>
  PanelActions.setCameras({ id, cameras: cameras.map((camera, slot) => ({ camera, slot })) });
const namesOf = ({ items }: Pick<SearchRequest, 'items'>) => items.map(({ name }) => name);

// The stores are shared by the tests. The page is set after the reset, so that the reset can't
// undo it.
beforeEach(() => {
  ApplicationActions.resetAllData();
  ApplicationActions.changePage(PageTypes.live);
  HostDeviceActions.audioPlaybackSupported(true);
});

/**
 * The button, the toolbar of the selection, the panels and the footer stand together, so a test
 * can go from the first tap to the search without the rest of the app.
 */
const renderPage = () =>
  render(
    <RendererContextWrapper playbackEngines={[]} onSelectSource={() => null}>
      <SearchButton />
      <SearchSelectionToolbar />
      <div style={{ width: 600, height: 400 }}>
        <LivePanelGroup id={id} />
      </div>
      <LiveFooter id={id} />
    </RendererContextWrapper>,
  );

test('what one recorder shows and lets hear is searched at once, with its copies in the cloud', async () => {
  const { server, service, createCamera, microphone } = createRecorder('Gate');
  const target: ArchiveTarget = {
    id: 5,
    serverKey: getServerKey(server),
    type: ArchiveTargetType.cloud,
    enabled: true,
    config: { search: { enabled: true, address: 'https://cloud.example', username: '', password: '' } },
  };
  ServerActions.fetchCamerasSuccess(server, [createCamera(2).source]);
  ArchiveActions.fetchArchiveTargetsSuccess(server, [target]);
  renderPage();
  // The recorder has listed a camera by now, but the group has no panel yet: only what is shown
  // counts.
  await expect.element(button('Search')).toHaveAttribute('aria-disabled', 'true');

  setCameras([createCamera(1), createCamera(2)]);
  PanelActions.setAudioInput({ id, audioDevice: microphone });
  // Listening starts before the click, or the action might be missed. The click itself may return
  // earlier than the search, whose code is imported first.
  const searched = nextAction(SearchActions.getSearch);
  await button('Search').click();
  const request = (await searched).payload as SearchRequest;
  expect(namesOf(request)).toEqual(['Gate 1', 'Gate 2', 'Intercom']);
  expect(request.archiveTarget).toEqual(target);
  // No span has been chosen here, so the usual one applies: 4 * 60 * 60 seconds back from the
  // recorder's present time.
  expect(request.end.getTime() - request.start.getTime()).toBe(4 * HOUR);
  expect(getPage()).toBe(PageTypes.search);

  // This web service can't search sound, so that alone is nothing to search.
  const version = new KZWEB2.ServiceVersion(8, 7, 12, 0);
  ServiceActions.setVersion(service, version, version);
  // The microphone stays set as the audio input; only the panels go.
  setCameras([]);
  await expect.element(button('Search')).toHaveAttribute('aria-disabled', 'true');
});

test('of two recorders, the user ticks the panels and the sound of one', async () => {
  const [gate, yard] = [createRecorder('Gate'), createRecorder('Yard')];
  setCameras([gate.createCamera(1), yard.createCamera(1), gate.createCamera(2)]);
  PanelActions.setAudioInput({ id, audioDevice: yard.microphone });
  const { container } = renderPage();
  // Panels get their checkboxes only once a selection has begun.
  expect(page.getByRole('checkbox').elements()).toEqual([]);

  await button('Search').click();
  // Polled, because the selection begins only after the import. Gate has slots 0 and 2, Yard has
  // slot 1, and the suggestion keeps to one recorder, so the sound of Yard stays unticked too.
  await expect.poll(getTicked).toEqual([0, 2]);
  await expect.element(box('Gate 2, Gate')).toBeChecked();
  await expect.element(box('Yard Intercom')).not.toBeChecked();

  // A tick at the other recorder drops the ticks of the first: slots 0 and 2 give way to 1.
  await box('Yard 1, Yard').click();
  expect(getTicked()).toEqual([1]);
  await box('Yard Intercom').click();
  await expect.element(box('Yard Intercom')).toBeChecked();
  // The same rule holds for sound: going back to Gate unticks the microphone of Yard.
  await box('Gate 1, Gate').click();
  await expect.element(box('Yard Intercom')).not.toBeChecked();
  // The space key adds slot 2 to slot 0, which the click before has ticked.
  box('Gate 2, Gate').element().focus();
  await userEvent.keyboard(' ');
  expect(getTicked()).toEqual([0, 2]);
  // Ticking must not choose a panel as the focus camera, as a tap might outside a selection.
  expect(PanelStore.getFocusCamera(id)).toBe(undefined);
  // While the user chooses, whatever carries a slot number is inert.
  expect(container.querySelectorAll('[data-slot]:not([inert])')).toHaveLength(0);

  ApplicationActions.searchDurationSelected(300);
  const searched = nextAction(SearchActions.getSearch);
  await button('Start Search').click();
  const request = (await searched).payload as SearchRequest;
  expect(namesOf(request)).toEqual(['Gate 1', 'Gate 2']);
  // The chosen duration is in seconds and the times are in milliseconds: 300 * 1000.
  expect(request.end.getTime() - request.start.getTime()).toBe(300_000);
  expect(getPage()).toBe(PageTypes.search);
  // The selection is removed before the search starts, so none is left behind.
  expect(getTicked()).toBe(undefined);
});

test('without a usual span, the page on which a search is set up opens; without a camera, nothing does', async () => {
  const { createCamera } = createRecorder('Gate');
  setCameras([createCamera(1), createCamera(2)]);
  renderPage();
  const selection = { id, selectionId: PanelSelectionTypes.search };
  // There are only slots 0 and 1, so slot 3 yields no item. The button is enabled all the same, as
  // it looks just at the number of slots.
  PanelActions.setSelection({ ...selection, slots: [3] });
  await button('Start Search').click();
  expect(getTicked()).toBe(undefined);
  expect(getPage()).toBe(PageTypes.live);

  // Slot 3 is dropped again and the others keep the order in which they were chosen: slot 1 is
  // Gate 2, slot 0 is Gate 1.
  PanelActions.setSelection({ ...selection, slots: [1, 3, 0] });
  // No duration has been set since the reset, so the items go to the setup page instead of
  // straight into a search.
  const set = nextAction(SearchSelectionActions.setInitialSearch);
  await button('Start Search').click();
  const { payload } = await set;
  expect(payload).toMatchObject({ useServerTime: false });
  expect(namesOf(payload as SearchRequest)).toEqual(['Gate 2', 'Gate 1']);
  expect(getPage()).toBe(PageTypes.searchSelection);

  // An empty selection is still a selection: nothing can be started, but the toolbar remains and
  // Cancel ends it.
  PanelActions.setSelection({ ...selection, slots: [] });
  await expect.element(button('Start Search')).toHaveAttribute('aria-disabled', 'true');
  await button('Cancel').click();
  expect(getTicked()).toBe(undefined);
});
