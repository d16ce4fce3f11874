/*
 * Checks in a browser which rows the menu of a live panel offers, what they set going, and how
 * they follow the stores while the menu is open. `openMenu` fills the stores through actions,
 * renders the menu without its page, and returns the recorder for later changes. The stores and
 * the `closeMenu` spy are shared by the tests, so both are put back before each of them.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../../test/browser/nextAction';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import ServerActions from '../../actions/ServerActions';
import TourActions from '../../actions/TourActions';
import { type PageType, PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import TourStore from '../../stores/TourStore';
import { Camera, recorderCameraOf } from '../../types/Camera';
import { Permission, type PermissionFlag } from '../../types/Permission';
import { getServerKey } from '../../types/StoreUtils';
import { TourManager } from '../../utils/managers/TourManager';
import { LiveContextMenu } from './LiveContextMenu';

const id = 'live';
const ALL = [Permission.live.base, Permission.live.cameras, Permission.search.base];
const row = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Really closes the menu besides counting its calls; with an empty spy, the dialog would stay
 * after Escape.
 */
const closeMenu = vi.fn(() => ApplicationActions.setContextMenuDisplay(false));
const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;

beforeEach(() => {
  ApplicationActions.resetAllData();
  ApplicationActions.changePage(PageTypes.live);
  // Wipes the counted calls but keeps the function behind the spy. Calls left over would break
  // `toHaveBeenCalledOnce` in the next test.
  closeMenu.mockClear();
});

type Situation = {
  slot?: number;
  rights?: readonly PermissionFlag[];
  hasSound?: boolean;
  isScrollView?: boolean;
};

/** Opens the menu of a panel while a tour is playing. Panels 1 and 2 show cameras, and panel 0 waits for one. */
function openMenu({ slot = 1, rights = ALL, hasSound, isScrollView = false }: Situation = {}) {
  const recorder = connectRecorder(...rights);
  // Camera 99 is not put on a panel with `cameras`, but noted as missing at index 0. So panel 0
  // has no camera to show, and still something to clear.
  const late = { serverKey: getServerKey(recorder.server), item: 99, type: KZWEB2.ViewSlotItemTypes.camera };
  PanelActions.setCameras({
    id,
    cameras: [1, 2].map((slot) => ({ slot, camera: recorder.camera(slot) })),
    missing: [{ ...late, index: 0 }],
  });
  if (hasSound) {
    HostDeviceActions.audioPlaybackSupported(true);
    HostDeviceActions.audioCaptureSupported(true);
    PanelActions.setAudioInput({ id, audioDevice: recorder.audioDevice });
    PanelActions.setAudioOutput({ id, audioDevice: recorder.audioDevice });
  }
  TourActions.setTour({ id, tour: new KZWEB2.Tour('Round'), itemId: 'Round' });
  PanelActions.setSelectedPanelSlot({ id, slot });
  ApplicationActions.setContextMenuDisplay(true);
  render(<LiveContextMenu isScrollView={isScrollView} onDismiss={closeMenu} />);
  return recorder;
}

const forCamera = ['Camera Details', 'Clear Panel'];
const sound = ['Clear Audio', 'Clear Microphone'];
const always = ['Clear All', 'Cancel'];

test.each<Situation & { of: string; title: string; rows: readonly string[] }>([
  { of: 'a camera', title: 'Camera 1', rows: ['Search', 'Select Camera', ...forCamera, ...always] },
  {
    of: 'a camera with sound',
    hasSound: true,
    title: 'Camera 1',
    rows: ['Search', 'Select Camera', ...forCamera, ...sound, ...always],
  },
  { of: 'an empty panel', slot: 3, title: 'Camera Actions', rows: ['Select Camera', ...always] },
  {
    of: 'a panel whose camera is gone',
    slot: 0,
    title: 'Camera Actions',
    rows: ['Select Camera', 'Clear Panel', ...always],
  },
  {
    of: 'a camera, without the rights to search and to pick,',
    rights: [Permission.live.base],
    title: 'Camera 1',
    rows: [...forCamera, ...always],
  },
  { of: 'the scroll view', isScrollView: true, title: 'Camera 1', rows: [] },
])('the menu of $of', ({ title, rows, of: _, ...situation }) => {
  openMenu(situation);
  expect(page.getByRole('dialog', { name: title }).element()).toBeVisible();
  const shown = page.getByRole('button').elements();
  // Compares the order too, and one button too many fails. For the scroll view the list is empty,
  // while the dialog and its title are still there.
  expect(shown.map(({ textContent }) => textContent)).toEqual(rows);
});

/**
 * Holds only what differs from the usual end: the live page, cameras on panels 1 and 2, and the
 * tour playing again. `waits` keeps the tour but paused, `ended` leaves none.
 */
type Outcome = { page?: PageType; left?: readonly number[]; tour?: 'waits' | 'ended' };

test.each<[name: string, outcome: Outcome]>([
  ['Search', { page: PageTypes.searchSelection }],
  ['Select Camera', { page: PageTypes.cameras, tour: 'waits' }],
  ['Camera Details', { page: PageTypes.cameraDetails }],
  ['Clear Panel', { left: [2], tour: 'ended' }],
  ['Clear All', { left: [], tour: 'ended' }],
  ['Clear Audio', {}],
  ['Clear Microphone', {}],
  ['Cancel', {}],
])(
  '"%s" does its work and closes the menu, with which a tour goes on unless a camera is picked',
  async (name, outcome) => {
    // Stands ready before the menu opens. Its clean-up is registered at once, so that it also runs
    // when an expectation fails, and no manager lives on into the next case.
    const manager = new TourManager();
    onTestFinished(() => manager.cleanup());
    openMenu({ hasSound: true });
    // Waits for the pause. Without this, a tour that had never stopped would pass for one that
    // goes on again.
    await expect.poll(() => TourStore.getActiveTourPlayState(id)).toBe(false);
    await row(name).click();

    expect(closeMenu).toHaveBeenCalledOnce();
    expect(getPage()).toBe(outcome.page ?? PageTypes.live);
    expect(PanelStore.getCameras(id).map(({ slot }) => slot)).toEqual(outcome.left ?? [1, 2]);
    expect(TourStore.getActiveTourId(id)).toBe(outcome.tour === 'ended' ? undefined : 'Round');
    // False for `waits` and `ended` alike; the id above tells them apart.
    expect(TourStore.getActiveTourPlayState(id)).toBe(outcome.tour === undefined);
    // The row "Clear Audio" empties what the store calls input, and "Clear Microphone" the output.
    expect(PanelStore.getAudioInput(id) === undefined).toBe(['Clear All', 'Clear Audio'].includes(name));
    expect(PanelStore.getAudioOutput(id) === undefined).toBe(
      ['Clear All', 'Clear Microphone'].includes(name),
    );
  },
);

test('a search begins with the one camera, also where the panel shows a view of it', async () => {
  const { camera } = openMenu();
  // A copy with its own id and name takes the place of camera 1, so the panel no longer holds the
  // very camera that the search should get.
  const view = recorderCameraOf(camera(1))?.cloneCamera();
  if (!view) throw new Error('There is no camera.');
  Object.assign(view, { id: 'view', name: 'From above' });
  PanelActions.setCamera({ id, slot: 1, camera: new Camera(view) });
  // Listens before the click; afterwards the action could be over already.
  const chosen = nextAction(SearchSelectionActions.setItems);
  await row('Search').click();
  // An array must match in length as well: one item, under the name of the camera and not "From
  // above".
  expect((await chosen).payload).toMatchObject([{ name: 'Camera 1' }]);
});

test('rows come and go with what they act on; Escape closes the menu', async () => {
  const { server } = openMenu({ hasSound: true });
  PanelActions.removeAudioInput(id);
  await expect.element(row('Clear Audio')).not.toBeInTheDocument();
  ServerActions.disableServer(server);
  await expect.element(row('Select Camera')).not.toBeInTheDocument();
  await userEvent.keyboard('{Escape}');
  // Once, for Escape alone: rows that vanish do not dismiss the menu.
  expect(closeMenu).toHaveBeenCalledOnce();
  expect(page.getByRole('dialog').query()).toBe(null);
});
