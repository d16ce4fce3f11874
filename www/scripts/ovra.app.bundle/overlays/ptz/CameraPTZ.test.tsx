/*
 * Checks when the pad of a focused panel sends commands to a camera, against a demo depot that
 * records what it receives. Most tests go through startYard, which puts a camera into the panel
 * store and draws the pad from there, so that a change in the store reaches the pad as a new
 * camera. The commands are then read back from the requests sent. The last test draws the pad of a
 * recording instead and holds back the answer to a command.
 */
import type { PlayerHandle } from '@brinmoor/renderer';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { answerOf } from '../../../../../test/browser/answerOf';
import { nextTurn } from '../../../../../test/browser/connectedSite';
import { startDepot } from '../../../../../test/browser/depot';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { finger, middleOf } from '../../../../../test/browser/finger';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { render } from '../../../../../test/browser/render';
import { stopClock } from '../../../../../test/browser/stopClock';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import CameraActions from '../../actions/CameraActions';
import PanelActions from '../../actions/PanelActions';
import { afterMoves } from '../../actions/ptzMoves';
import ServerActions from '../../actions/ServerActions';
import { useStores } from '../../libs/useStores';
import { followRunState } from '../../monitors/followRunState';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import { Camera } from '../../types/Camera';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { getServerKey } from '../../types/StoreUtils';
import { PlayerContext } from '../PlayerContext';
import { CameraPTZ } from './CameraPTZ';

beforeEach(forgetRun);

const showPad = (ptz: boolean) => PanelActions.setDisplay({ id: 'live', display: { osd: true, ptz } });

/**
 * Reads the camera from the store on each change, so a test can swap it by an action without
 * rendering anew.
 */
function FocusedPanel() {
  const { camera } = useStores(() => ({
    camera: PanelStore.getCameraForSlot('live', 0)?.camera,
  }));
  return (
    <div style={{ position: 'relative', width: 400, height: 400 }}>
      <CameraPTZ id="live" slot={0} camera={camera} />
    </div>
  );
}

/** The container yard in focus, with its pad. */
async function startYard() {
  const { demo, depot, fetchCamera, sentTo } = await startDepot();
  const yard = await fetchCamera('yard');
  const fence = await fetchCamera('fence');
  PanelActions.setCamera({ id: 'live', slot: 0, camera: new Camera(yard) });
  showPad(true);
  render(<FocusedPanel />);
  const isMoving = async () => (await demo.getPtzPosition(depot.id, yard.id)).isMoving;
  // Waits until the moves for this recorder are through before it reads the requests, or the list
  // could still lack a stop.
  const sent = async () => {
    await new Promise<void>((resolve) => afterMoves(getServerKey(depot), resolve));
    // A request with camera=7&dir=left becomes ['7', 'left']; slice drops the whole match in
    // front.
    return (await sentTo(KZWEB2.urls.ptz)).map((line) => /camera=(\d+)&dir=(\w+)/.exec(line)?.slice(1));
  };
  return { demo, depot, yard, fence, isMoving, sent, sentTo };
}

type Yard = Awaited<ReturnType<typeof startYard>>;

// Each case ends the hold in another way, and most do so with the finger still down. The pad has
// to notice the end by itself then.
test.each<{ what: string; end: (yard: Yard) => unknown }>([
  { what: 'the finger is lifted', end: () => finger.up() },
  { what: 'the window loses the focus', end: () => window.dispatchEvent(new Event('blur')) },
  { what: 'the phone puts the application aside', end: () => startFakePhone().pause() },
  { what: 'the pad goes', end: () => showPad(false) },
  {
    what: 'the device is turned',
    end: () => ApplicationActions.setIsLandscape(!ApplicationStore.isLandscape()),
  },
  {
    what: 'the panel gets another camera',
    // The stop has to go to the yard, which is turning, and not to the fence that has taken its
    // place.
    end: ({ fence }) => PanelActions.setCamera({ id: 'live', slot: 0, camera: new Camera(fence) }),
  },
  {
    what: 'the recorder is logged out',
    end: ({ depot }) => ServerActions.performLogout(depot, ServerLoginTypes.none),
  },
])('a camera turns while its cell is held, and is told once to stop when $what', async ({ end }) => {
  // followRunState starts here, and the function it returns ends it after the test.
  onTestFinished(followRunState());
  const yard = await startYard();
  stopClock(); // a stop that is answered late would be sent again
  await finger.down(middleOf(page.getByRole('button', { name: 'Left', exact: true }).element()));
  await expect.poll(yard.isMoving).toBe(true);
  await yard.sent(); // all answered, or a stop would have to follow the answer
  await end(yard);
  await expect.poll(yard.isMoving).toBe(false);
  await finger.up().catch(() => {}); // where it has been lifted already
  const id = `${yard.yard.id}`;
  // The finger is lifted after the hold has ended already, and that must not send a second stop.
  // Exactly one start and one stop are expected, both for the yard.
  expect(await yard.sent()).toEqual([
    [id, 'left'],
    [id, 'none'],
  ]);
});

test('a camera gets the speed that the user has set whenever it comes into focus, since others may change it', async () => {
  const { yard, fence, sentTo } = await startYard();
  // A request that sets no speed would appear as undefined in the list, so the comparison below
  // also fails for any other command.
  const getSpeeds = async () =>
    (await sentTo(KZWEB2.urls.ptz)).map((line) => /camera=(\d+)&zpeed=(\d+)/.exec(line)?.slice(1));
  CameraActions.setPtzSpeed({ camera: fence, speed: 70 });
  for (const camera of [fence, yard, fence]) {
    PanelActions.setCamera({ id: 'live', slot: 0, camera: new Camera(camera) });
    await nextTurn();
  }
  // The first request comes from setting the speed, the other two from the fence coming into focus
  // twice. The yard has no speed set and gets none.
  await expect.poll(getSpeeds).toEqual(Array(3).fill([`${fence.id}`, '70']));
});

test('a stopped recording shows where a preset has led, also who is back before that is answered', async () => {
  const { demo, fetchCamera } = await startDepot();
  const canteen = await fetchCamera('canteen');
  const [, view] = await answerOf((callback) => canteen.createDigitalPtzCamera(callback, 'dewarp'));
  const camera = new Camera(view as KZWEB2.Camera);
  const refresh = vi.fn();
  // The answer is held back before the preset is recalled, so the pad is drawn while the command
  // is still under way.
  await demo.hold(KZWEB2.urls.ptz);
  CameraActions.recallPtzPreset({ camera, preset: new KZWEB2.PtzPreset('2', 'Windows') });
  render(
    <PlayerContext value={{ current: { refresh } as unknown as PlayerHandle }}>
      <CameraPTZ id="search" slot={0} camera={camera} />
    </PlayerContext>,
  );
  // Gives a refresh that comes too early the chance to show: until the answer arrives, the picture
  // may still be the one from before the move.
  await nextTurn();
  expect(refresh).not.toHaveBeenCalled();
  await demo.release(KZWEB2.urls.ptz);
  // One answered command leads to one refresh, although the pad was drawn after the command had
  // been sent.
  await expect.poll(() => refresh.mock.calls.length).toBe(1);
});
