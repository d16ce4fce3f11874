/**
 * The whole application, and what none of its pages shows alone: what cameras report, and a list in which one open row has
 * 1,000 others below it.
 */
import { createRoot } from 'react-dom/client';
import ServerActions from '../../../www/scripts/ovra.app.bundle/actions/ServerActions';
import { List } from '../../../www/scripts/ovra.app.bundle/common/list/List';
import { ListItem } from '../../../www/scripts/ovra.app.bundle/common/list/ListItem';
import { appFlux } from '../../../www/scripts/ovra.app.bundle/libs/appFlux';
import { useStores } from '../../../www/scripts/ovra.app.bundle/libs/useStores';
import { startApp } from '../../../www/scripts/ovra.app.bundle/startApp';
import CameraStore from '../../../www/scripts/ovra.app.bundle/stores/CameraStore';
import { stateContainer } from '../../../www/scripts/ovra.app.bundle/stores/container';
import { expandListItems } from '../../../www/scripts/ovra.app.bundle/stores/container/list';
import { type Camera, toCamera } from '../../../www/scripts/ovra.app.bundle/types/Camera';

declare function noteDrawn(): void;
declare function takeDrawn(): unknown;

/** As many panels as the live page has. */
const WATCHED = 16;

const SCREEN = 'position: fixed; inset: 0';

function addBox(style = ''): HTMLElement {
  const box = document.body.appendChild(document.createElement('div'));
  box.style.cssText = style;
  return box;
}

function CameraState({ camera }: { camera: Camera }) {
  const hasMotion = useStores(() => CameraStore.getStatus(camera)?.motion);
  return <output>{hasMotion ? 'motion' : 'calm'}</output>;
}

const listWatched = () => CameraStore.getAllSourceCameras().slice(0, WATCHED);

/** Shows how some cameras are doing; gives their ids, and that of their recorder. */
function watchCameras() {
  const cameras = listWatched();
  createRoot(addBox()).render(
    cameras.map(toCamera).map((camera) => <CameraState key={camera.key} camera={camera} />),
  );
  return { recorder: cameras[0]?.server.id, cameras: cameras.map(({ id }) => id) };
}

/** Asks once how the watched cameras are doing, and gives what that has drawn. */
async function pollStatus(): Promise<unknown> {
  const cameras = listWatched();
  const server = cameras[0]?.server;
  if (!server) throw new Error('There are no cameras.');
  noteDrawn();
  await new Promise<void>((resolve) => {
    const stop = appFlux.listenTo(ServerActions.fetchStatusSuccess, () => {
      stop();
      resolve();
    });
    ServerActions.fetchStatus(server, cameras);
  });
  await new Promise((resolve) => setTimeout(resolve, 0)); // React draws after the dispatch
  return takeDrawn();
}

function showGroup(): void {
  stopApplication();
  const children = Array.from({ length: 1000 }, (_, index) => toEntry(`Camera ${index + 1}`));
  stateContainer.dispatch(expandListItems('group', ['Group']));
  createRoot(addBox(`${SCREEN}; overflow: auto`)).render(
    <List id="group" items={[{ ...toEntry('Group'), children }, toEntry('Another group')]} />,
  );
}

const toEntry = (key: string) => ({ key, content: () => <ListItem lines={[key]} /> });

Object.assign(window, { watchCameras, pollStatus, showGroup });
const stopApplication = await startApp(addBox(SCREEN));
