/*
 * Drives the camera page in a real browser and compares the ticks in the list with the selection
 * in the store. The two may differ until "Apply" is tapped, and most cases turn on that
 * difference. The helper open fills the stores and draws the page through showPage, which hands
 * back the function that takes the page away. Cases about unsaved changes call that function to
 * leave, and then look at the snackbar.
 */
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { nextTurn } from '../../../../../test/browser/connectedSite';
import { listRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import ArchiveActions from '../../actions/ArchiveActions';
import PanelActions from '../../actions/PanelActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import ServerActions from '../../actions/ServerActions';
import UiStateActions from '../../actions/UiStateActions';
import { MessageDialog } from '../../common/components/MessageDialog';
import ApplicationStore from '../../stores/ApplicationStore';
import CameraStore from '../../stores/CameraStore';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import { ArchiveTargetType } from '../../types/ArchiveTarget';
import { AudioDevice } from '../../types/AudioDevice';
import { SearchCamerasPage } from './SearchCamerasPage';

const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * The state is read from aria-disabled, not from the disabled attribute.
 */
const isDisabled = (name: string) => expect.element(button(name)).toHaveAttribute('aria-disabled', 'true');
const getNames = () => SearchSelectionStore.getItems().map(({ name }) => name);
/** Beside its name, a row says where the video comes from. */
const row = (name: string) => button(`${name} Server`);
const isChosen = (name: string) => expect.element(row(name)).toHaveAttribute('aria-current', 'true');

// The set-up page is visited first so that it lies in the history, to which "Apply" is expected to
// return.
beforeEach(() => {
  ApplicationActions.resetAllData();
  ApplicationActions.changePage('searchSelection');
  ApplicationActions.changePage('searchCameras');
});

/** The page, with a microphone and some cameras of a recorder chosen. Another recorder has twenty cameras by other names. */
async function open(...chosen: readonly number[]) {
  const service = addService('https://gate.example');
  const { camera, audioDevice } = listRecorder(service);
  const other = new KZWEB2.Server(service, 'Harbour', '2', false, '0x2');
  const cameras = Array.from({ length: 20 }, (_, id) => new KZWEB2.Camera(other, id, 0, `Pier ${id}`));
  ServerActions.fetchCamerasSuccess(other, cameras);
  // The microphone stands first, which is why Intercom leads the expected names. It also shows
  // that work on cameras leaves audio alone.
  SearchSelectionActions.setItems([new AudioDevice(audioDevice), ...chosen.map(camera)]);
  return showPage();
}

async function showPage() {
  await page.viewport(800, 2000); // high enough for all rows
  const { container, unmount } = render(
    <>
      <SearchCamerasPage />
      <MessageDialog />
    </>,
  );
  container.style.cssText = 'position: fixed; inset: 0';
  // Handed to the test so that it can leave the page at a moment of its choosing.
  return unmount;
}

test('cameras are ticked on the page alone, until the button at the foot settles the choice', async () => {
  await open(1);
  await isChosen('Camera 1');
  await isDisabled('Apply');
  await isDisabled('Revert');

  await row('Camera 2').click();
  await row('Camera 1').click();
  await isChosen('Camera 2');
  // Camera 2 is ticked and Camera 1 is not, yet the store still has what it had at the start.
  expect(getNames()).toEqual(['Intercom', 'Camera 1']);
  await button('Revert').click();
  await isChosen('Camera 1');
  await isDisabled('Apply');

  await row('Camera 3').click();
  await button('Apply').click();
  // Camera 3 comes last because a newly ticked camera is appended to the chosen ones.
  expect(getNames()).toEqual(['Intercom', 'Camera 1', 'Camera 3']);
  expect(ApplicationStore.getState().pageHistory).toEqual(['searchSelection']);
});

test('what was left unsaved is offered no longer once other cameras are applied', async () => {
  const leave = await open(1);
  await row('Camera 2').click();
  leave();
  // Lets a turn pass after the page is gone, so that what leaving sets off can happen before the
  // page is drawn again.
  await nextTurn();
  await showPage();
  await row('Camera 3').click();
  await button('Apply').click();
  // The offer to apply Camera 2 must be gone, as it would otherwise overwrite the newer choice of
  // Camera 3.
  expect(ApplicationStore.getActiveSnackbar()).toBeUndefined();
});

// Camera 2 is ticked before the last tap. "Clear" then leaves a choice that differs from the
// store, so an offer appears. After "Apply" the store already has the choice, and after "Revert"
// nothing is changed, so neither makes an offer.
test.each([
  { last: 'Clear', told: 'Your changes were not saved.', searched: ['Intercom'] },
  { last: 'Apply', told: undefined, searched: ['Intercom', 'Camera 1', 'Camera 2'] },
  { last: 'Revert', told: undefined, searched: ['Intercom', 'Camera 1'] },
])('whoever leaves after "$last" reads: $told, and can still apply it', async ({ last, told, searched }) => {
  const leave = await open(1);
  await row('Camera 2').click();
  await button(last).click();
  leave();
  await nextTurn();
  const offer = ApplicationStore.getActiveSnackbar();
  expect(offer?.message).toBe(told);
  // Without an offer nothing is called, and the store must already have the expected names.
  offer?.button?.callback();
  expect(getNames()).toEqual(searched);
});

// Both ways of narrowing the list leave Camera 2 and hide Camera 1, so "Clear" must take the
// former and keep the latter.
test.each([
  {
    what: 'the filter text',
    narrow: () => userEvent.fill(page.getByLabelText('Filter', { exact: true }), 'camera 2'),
  },
  {
    what: 'the choice "Live"',
    narrow: () => UiStateActions.setListSelection({ id: 'searchSelection-page-list', selected: 'live' }),
  },
])('"Clear" takes only what $what leaves in the list', async ({ narrow }) => {
  await open(1, 2);
  const camera = CameraStore.getCameras().find(({ name }) => name === 'Camera 2');
  // Puts Camera 2 into a live panel, so that the choice "Live" has a camera to show. The filter
  // text doesn't need it.
  PanelActions.setCamera({ id: 'live', camera: camera ?? expect.fail(), slot: 0 });
  await narrow();
  // Waits until the list is narrowed, as "Clear" goes by the filter and the choice in force when
  // it is tapped.
  await expect.element(row('Camera 1')).not.toBeInTheDocument();
  await isChosen('Camera 2');
  await button('Clear').click();
  await button('Apply').click();
  expect(getNames()).toEqual(['Intercom', 'Camera 1']);
});

test('"Clear" takes all ticks, also when the list has shown other cameras before', async () => {
  const view = (selected: string) =>
    UiStateActions.setListSelection({ id: 'searchSelection-page-list', selected });
  // Set before the page opens, so the list is first drawn without Camera 1 and only later with all
  // cameras.
  view('ptz');
  await open(1, 2);
  await expect.element(row('Camera 1')).not.toBeInTheDocument();
  view('all');
  await isChosen('Camera 1');
  await button('Clear').click();
  await button('Apply').click();
  expect(getNames()).toEqual(['Intercom']);
});

test('a camera that is ticked since its copy was searched can be unticked, and chosen itself', async () => {
  const { server, camera } = listRecorder(addService('https://gate.example'));
  server.macAddress = '00-16-3E-20-00-11';
  const search = { enabled: true, address: '', username: '', password: '' };
  const cloud = { id: 1, serverKey: '', type: ArchiveTargetType.cloud, enabled: true, config: { search } };
  ArchiveActions.fetchArchiveTargetsSuccess(server, [cloud]);
  const getCopies = (id: number) => CameraStore.getCameraByKey(camera(id).key)?.children ?? [];
  // Only the cloud copies of the two cameras are chosen, not the cameras themselves.
  SearchSelectionActions.setItems([1, 2].flatMap(getCopies));
  await showPage();

  const first = button('Camera 1 Server Cloud');
  // The row is that of the camera, but it is ticked because one of its copies is chosen.
  await expect.element(first).toHaveAttribute('aria-current', 'true');
  await first.click();
  await expect.element(first).not.toHaveAttribute('aria-current', 'true');
  // The copy of Camera 1 is gone by the tap before. This takes that of Camera 2, after which
  // nothing is chosen and "Clear" has no more to do.
  await button('Clear').click();
  await isDisabled('Clear');
  await first.click();
  await button('Apply').click();
  // The key is that of the camera, which shows that a new tick chooses the camera and not the copy
  // that was there before.
  expect(SearchSelectionStore.getItems().map(({ key }) => key)).toEqual([camera(1).key]);
});

test('a camera of another recorder takes the place of all others if the user wants it, and a search has a limit', async () => {
  await open(1);
  await userEvent.fill(page.getByLabelText('Filter', { exact: true }), 'pier');
  await row('Pier 0').click();
  await button('No').click();
  // After a No the foreign camera must not be ticked.
  expect(row('Pier 0').element().ariaCurrent).not.toBe('true');
  await row('Pier 0').click();
  await button('Yes').click();
  await isChosen('Pier 0');

  // Pier 0 is chosen already, so fifteen more make the sixteen that are allowed. Pier 16 would be
  // the seventeenth and is refused.
  for (let id = 1; id < 16; id++) await row(`Pier ${id}`).click();
  await row('Pier 16').click();
  await expect.element(page.getByText('No more than 16 cameras can be searched at once.')).toBeVisible();
  await button('OK').click();
  await button('Apply').click();
  expect(getNames()).toHaveLength(16);
  // The microphone belongs to the first recorder and went with its camera when the Yes replaced
  // the whole choice.
  expect(getNames()).not.toContain('Intercom');
});
