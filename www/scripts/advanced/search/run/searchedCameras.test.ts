/*
 * Follows what a search does with its cameras, microphones and views when the user goes to another
 * time while something about them has changed. The tests delete items, take them out of the
 * system's lists, move or steer a view, or log out, and then move the search by messages on the
 * bus. They look at three places: the requests the demo server has logged, the panels' contents,
 * and the state of the search. Since the steps overlap with answers still on their way, most
 * expectations are polled.
 */
import { expect, test } from 'vitest';
import type { LoggedRequest } from '../../../../../demo/steering';
import { held, startSearching } from '../../../../../test/browser/startSearching';
import * as KZWEB2 from '../../../api-v2';
import { publish } from '../../core/bus';
import { playState } from '../../core/types';
import { isMade } from '../../items/isView';
import { state } from '../../state/state';
import { cameraMoves } from '../../systems/cameraMoves';
import { loadSystem } from '../../systems/loadSystem';
import { logOut } from '../../systems/logOut';
import { listsOf, readCamerasAgain } from '../../systems/systemLists';

const { urls } = KZWEB2;

test('cameras that somebody deletes are left out of what is asked next, and the others go on', async () => {
  const { demo, system, server, after, last, search, restAt } = await startSearching();
  await loadSystem(system);
  const cameras = system.cameras.slice(0, 3);
  const [first, second, third] = cameras.map(({ name }) => name);
  search(cameras);
  await restAt(0);
  // Deletes on the server, then has the list read again, and waits until it is shorter by as many
  // names as were given. Without that wait the next shift could still see the old list.
  const remove = async (...names: (string | undefined)[]) => {
    const { length } = system.cameras;
    for (const name of names) await demo.deleteItem(server.id, 'cameras', name ?? '');
    readCamerasAgain(server, 'device');
    await expect.poll(() => system.cameras.length).toBe(length - names.length);
  };

  await remove(third);
  publish('shiftSearch', 'shiftLeft');
  await restAt(-300);
  // The panels keep all three cameras, in order, although only two are still asked about.
  expect(held()).toEqual(cameras);
  publish('changePlayState', playState.play);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['1x']);

  // Now none of the searched cameras is left, so the shift gives no search to play, yet the range
  // still moves back to its start.
  await remove(first, second);
  publish('shiftSearch', 'shiftRight');
  await expect
    .poll(() => [last('updatePlayStateDisplay')?.[0], state.searched?.start])
    .toEqual(['No Search', after(0)]);
  expect(held()).toEqual(cameras);
});

test('a search keeps what is deleted, and asks about it again once it is back', async () => {
  const { demo, system, server, after, restAt } = await startSearching({ recorders: ['depot'] });
  await loadSystem(system);
  await listsOf(system).audio.ask();
  // These lists are kept so that the very same objects can be put back at the end.
  const { cameras, audio } = system;
  const [[gone, other], [microphone]] = [cameras, audio];
  if (!gone || !other || !microphone) throw new Error('The depot has cameras and a microphone.');
  /** Expects that what was recorded and the search have both been asked for with these inputs. */
  const expectAsked = async (...inputs: KZWEB2.RecordedInput[]) => {
    for (const path of [urls.metadata, urls.search]) {
      const listNamed = async () => {
        // Requests with an action are set aside, so that the last one left is the one that names
        // the inputs of the search.
        const isFrame = ({ query }: LoggedRequest) => query.some(([name]) => name === 'action');
        const { query = [] } = (await demo.requests(path)).findLast((request) => !isFrame(request)) ?? {};
        return query.filter(([name]) => name === 'camera' || name === 'audio');
      };
      // The order counts as well: cameras first, then the microphone, as they were given.
      const wanted = inputs.map((input) => [input === microphone ? 'audio' : 'camera', `${input.id}`]);
      await expect.poll(listNamed).toEqual(wanted);
    }
  };
  publish('retrieveSearchMetadata', server, [gone, other], [microphone], after(0), after(600), false);
  await restAt(0);
  await expectAsked(gone, other, microphone);

  // Takes away the first camera and the microphone in the page's lists alone; the server still has
  // them.
  Object.assign(system, { cameras: cameras.slice(1), audio: [] });
  publish('shiftSearch', 'shiftLeft');
  await restAt(-300);
  await expectAsked(other);

  Object.assign(system, { cameras, audio });
  publish('shiftSearch', 'shiftRight');
  await restAt(0);
  await expectAsked(gone, other, microphone);
});

test('a digital-PTZ view shows the same part of its camera after the user has gone to another time', async () => {
  const { system, after, search, restAt } = await startSearching({ recorders: ['depot'] });
  await loadSystem(system);
  search(system.cameras.filter(({ digitalPtzTypes }) => digitalPtzTypes.length > 0).slice(0, 1));
  await restAt(0);
  // Read anew at each call, because creating a view puts another object in the panel; the camera
  // itself is therefore kept beforehand.
  const getView = () => state.currentPanelItems.items[0] as KZWEB2.Camera;
  const camera = getView();
  const rectangle = new KZWEB2.DigitalPtzRectangle(100, 100, 320, 240);
  publish('createPanelDigitalPtz', 0, camera.digitalPtzTypes[0] ?? '', rectangle);
  const view = getView();
  await expect.poll(() => [isMade(view), view.digitalPtzView?.rectangle]).toMatchObject([true, { x: 100 }]);

  // The move to 200 is followed at once by a jump, and that by a second one as soon as the new
  // search has an id. The view must come back at 200, not at the 100 it was created with.
  view.setDigitalPtzRectangle(undefined, 200, 100, 320, 240);
  publish('setSearchPosition', after(30), false); // before anybody knows how far the view has moved
  await expect.poll(() => state.search?.searchId).toBeTruthy();
  publish('setSearchPosition', after(60), false); // before it is there again
  await restAt(60);
  await expect.poll(() => [isMade(view), view.digitalPtzView?.rectangle]).toMatchObject([true, { x: 200 }]);
  // It is the same object as before the jumps, still tied to its camera, so whoever holds it need
  // not look it up again.
  expect(getView()).toBe(view);
  expect(view.sourceCamera).toBe(camera);
});

test('a dewarped view shows its preset again after the user has gone to another time', async () => {
  const { demo, system, after, search, restAt } = await startSearching({ recorders: ['depot'] });
  await loadSystem(system);
  search(system.cameras.filter(({ digitalPtzTypes }) => digitalPtzTypes.includes('dewarp')).slice(0, 1));
  await restAt(0);
  publish('createPanelDigitalPtz', 0, 'dewarp');
  const view = state.currentPanelItems.items[0] as KZWEB2.Camera;
  await expect.poll(() => isMade(view)).toBe(true);
  // The id is copied now, since the same view object carries another one after the jump.
  const sentTo = [view.id];
  // Lists the camera ids to which preset 2 was sent, in order; other PTZ requests add nothing.
  const listRecalls = async () =>
    (await demo.requests(urls.ptz)).flatMap(({ form }) =>
      new Map(form).get('preset') === '2' ? Number(new Map(form).get('camera')) : [],
    );
  cameraMoves.goToPreset(view, '2');
  await expect.poll(listRecalls).toEqual(sentTo);

  publish('setSearchPosition', after(60), false);
  await restAt(60);
  await expect.poll(() => isMade(view) && view.id !== sentTo[0]).toBe(true);
  // Exactly one recall for each id: the user's own, and one for the view as it was made again. A
  // missing or repeated one fails.
  expect(await listRecalls()).toEqual([...sentTo, view.id]);
});

test('who logs in anew sees the cameras that are searched, and no view from before', async () => {
  const { system, search, restAt } = await startSearching({ recorders: ['depot'] });
  // Loads the system each time, so that the second call searches the camera objects that came with
  // the new login.
  const searchFisheye = async () => {
    await loadSystem(system);
    const cameras = system.cameras.filter(({ digitalPtzTypes }) => digitalPtzTypes.length > 0).slice(0, 1);
    search(cameras);
    await restAt(0);
    return cameras;
  };
  const [camera] = await searchFisheye();
  publish('createPanelDigitalPtz', 0, camera?.digitalPtzTypes[0] ?? '');
  // The view has taken the camera's place, which gives the logout something to clear away.
  expect(held()).not.toContain(camera);
  logOut(system);
  const [present] = await searchFisheye();
  // Compares identity: an equal camera object from before the logout would not do.
  expect(held()[0]).toBe(present);
});
