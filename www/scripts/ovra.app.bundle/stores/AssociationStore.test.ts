/*
 * Tests how the associations of cameras are fetched, kept and dropped, against a demo recorder
 * whose answers can be replaced, held back and released. Most tests connect the depot, retrieve
 * associations through the action, and then ask the store for the state of the request and for the
 * items. They cover order, repeated omissions, failures, switching off and the load on the
 * recorder; the last one needs no recorder and looks at which types the device supports.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { connectSite } from '../../../../test/browser/connectedSite';
import { serverNamed } from '../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../test/browser/nextAction';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import AssociationActions from '../actions/AssociationActions';
import HostDeviceActions from '../actions/HostDeviceActions';
import ServerActions from '../actions/ServerActions';
import { RequestStatusTypes } from '../libs/RequestStatusTypes';
import { ConnectionTypes } from '../types/ConnectionTypes';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import AssociationStore from './AssociationStore';
import { getSupportedAssociationTypes } from './aggregators/Association';
import { getServerStatus } from './aggregators/Server';
import CameraStore from './CameraStore';

const { notRequested, pending, succeeded, failed } = RequestStatusTypes;
const { audioInput, audioOutput, softTrigger, digitalPtz, securityIntegrations } = KZWEB2.associationType;
const path = KZWEB2.urls.associationsCamera;

// The stores live as long as the module, so each test starts by emptying them.
beforeEach(() => ApplicationActions.resetAllData());

/** The depot, with all that it holds but the associations. */
async function connectDepot() {
  const { demo } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  const depot = serverNamed('Harbour Depot');
  // Asks the store at each call, because a new listing may bring new camera objects.
  const cameras = () => CameraStore.getSourceCameras(depot);
  const cameraNamed = (name: string) => {
    const camera = cameras().find((listed) => listed.name === name);
    // A wrong name fails here with a clear message instead of later as an undefined camera.
    if (!camera) throw new Error(`There is no ${name}.`);
    return camera;
  };
  const retrieve = async (camera: KZWEB2.Camera) => {
    const { associationRetrieved, retrieveAssociationError } = AssociationActions;
    // The waiting starts before the action is called, so that the answer cannot slip by. Either
    // outcome ends it.
    const answer = nextAction(associationRetrieved, retrieveAssociationError);
    AssociationActions.retrieveAssociation(camera);
    await answer;
    // Hands back the state of the request, so a test can retrieve and check the outcome in one
    // step.
    return AssociationStore.getRequestState(camera);
  };
  return { demo, depot, cameras, cameraNamed, retrieve };
}

/** The names of what belongs with a camera. */
const namesFor = (camera: KZWEB2.Camera) =>
  AssociationStore.getInstanceItems(AssociationStore.getAssociation(camera)).map(({ name }) => name);

test('what belongs with a camera comes in its order, also after the recorder has listed its cameras anew', async () => {
  const { demo, depot, cameraNamed, retrieve } = await connectDepot();
  // Listed out of order on purpose. Positions 0, 1 and 2 belong to items that are expected by
  // name, one with its id given as text. Trigger 99 and the digital PTZ entry yield no name.
  const items = [
    { id: 1, type: softTrigger, position: 2 },
    { id: '2', type: audioInput, position: 0 },
    { id: 99, type: softTrigger, position: 3 },
    { id: 1, type: digitalPtz, position: 4 },
    { id: 3, type: softTrigger, position: 1 },
  ];
  await demo.answer(path, { body: { success: true, association: { items } } });
  expect(await retrieve(cameraNamed('Aisle 3'))).toBe(succeeded);

  // Has the recorder list its cameras again and waits until that has arrived, before anything is
  // looked up.
  const relisted = nextAction(ServerActions.fetchCamerasSuccess);
  ServerActions.fetchCameras(depot);
  await relisted;
  // The camera is looked up anew: the association has to be found by the camera's identity, not by
  // the object it was retrieved with.
  const aisle = cameraNamed('Aisle 3');
  expect(namesFor(aisle)).toEqual(['Reception Intercom', 'Open Main Gate', 'Yard Lights']);
  expect(AssociationStore.getRequestState(aisle)).toBe(succeeded);
  // The new listing must neither drop the association nor add a second one.
  expect(AssociationStore.getAssociations(depot)).toHaveLength(1);
});

// The recorder first reports two triggers. Then it reports either nothing at all or only the first
// of them, so in the end none or one is left.
test.each([
  { kept: 'the bar', association: null },
  { kept: 'a part of it', association: { position: 3, items: [{ id: 1, type: softTrigger }] } },
])('$kept stays over a picture until its recorder has left it out three times', async ({ association }) => {
  const { demo, cameraNamed, retrieve } = await connectDepot();
  const aisle = cameraNamed('Aisle 3');
  const items = [1, 2].map((id) => ({ id, type: softTrigger }));
  await demo.answer(path, { body: { success: true, association: { position: 3, items } } });
  await retrieve(aisle);
  const known = AssociationStore.getAssociation(aisle);
  await demo.answer(path, { body: { success: true, association } });
  const retrieveLater = () => {
    // Lets ten seconds pass on the fake clock before each further request.
    vi.advanceTimersByTime(10_000);
    return retrieve(aisle);
  };
  await retrieveLater();
  await retrieveLater();
  // After two answers that leave something out, the association is still exactly the one known
  // before.
  expect(AssociationStore.getAssociation(aisle)).toEqual(known);
  await retrieveLater();
  // The third such answer in a row counts: null leaves 0 items, the shorter list leaves 1.
  expect(AssociationStore.getAssociation(aisle)?.items).toHaveLength(association?.items.length ?? 0);
});

test('a failure keeps what is known, and the next log-in allows another try', async () => {
  const { demo, depot, cameraNamed, retrieve } = await connectDepot();
  const [dock, aisle] = [cameraNamed('Loading Dock'), cameraNamed('Aisle 3')];
  expect(await retrieve(dock)).toBe(succeeded);
  expect(await retrieve(aisle)).toBe(succeeded);
  // A camera with nothing attached gets an association with an empty list, which differs from
  // having none.
  expect(AssociationStore.getAssociation(aisle)).toMatchObject({ items: [] });
  const known = namesFor(dock);
  expect(known).toContain('Yard Lights');

  await demo.answer(path, { status: 500 });
  expect(await retrieve(dock)).toBe(failed);
  expect(namesFor(dock)).toEqual(known);
  // A failed request for associations says nothing about the connection, so the recorder stays
  // connected.
  expect(getServerStatus(depot)).toBe(ConnectionTypes.connected);

  // Announces the log-in directly, without asking the recorder. It sets the request back, so that
  // it may be tried again, but leaves the known items.
  ServerActions.performLoginSuccess(depot, ServerLoginTypes.none);
  expect(AssociationStore.getRequestState(dock)).toBe(notRequested);
  expect(namesFor(dock)).toEqual(known);
});

test('a recorder that is switched off takes all with it, and its late answers count for nothing', async () => {
  const { demo, depot, cameraNamed, retrieve } = await connectDepot();
  const [dock, gate] = [cameraNamed('Loading Dock'), cameraNamed('Main Gate')];
  // Gate is fetched first, so that there is something to lose when the recorder is switched off.
  await retrieve(gate);
  await demo.hold(path);
  AssociationActions.retrieveAssociation(dock);
  expect(AssociationStore.getRequestState(dock)).toBe(pending);
  // The first request was for gate, the second is for dock. Waiting for both makes sure that
  // dock's is really held at the recorder before it is switched off.
  await expect.poll(() => demo.requests(path)).toHaveLength(2);

  ServerActions.disableServer(depot);
  // Plays a late answer for gate. As the recorder is off by now, it must not bring the association
  // back.
  AssociationActions.associationRetrieved(new KZWEB2.Association(depot, gate));
  expect([dock, gate].map(AssociationStore.getRequestState)).toEqual([notRequested, notRequested]);
  expect(AssociationStore.getAssociations(depot)).toEqual([]);

  ServerActions.enableServer(depot);
  // Dock's answer is let go only after the recorder is on again. It belongs to the time before, so
  // only gate, which is asked for anew, may be listed.
  await demo.release(path);
  await retrieve(gate);
  expect(AssociationStore.getAssociations(depot).map(({ camera }) => camera)).toEqual([gate]);
});

test('a command gets through while the associations of a whole recorder are on the way', async () => {
  const { demo, depot, cameras } = await connectDepot();
  await demo.hold(path);
  // Asks for all cameras at once while no answer comes, so that as many requests as are allowed
  // stay open.
  for (const camera of cameras()) AssociationActions.retrieveAssociation(camera);
  const answered = nextAction(ServerActions.performKeepAliveSuccess);
  ServerActions.performKeepAlive(depot);
  await answered;
  // Fewer requests than cameras have reached the recorder: the others wait their turn, which
  // leaves room for the command.
  expect((await demo.requests(path)).length).toBeLessThan(cameras().length);

  await demo.release(path);
  // Those that waited are sent after all, until each camera has its association.
  await expect.poll(() => AssociationStore.getAssociations(depot)).toHaveLength(cameras().length);
});

// The lists are compared in order: the sound types follow the three that are there in either case,
// and go again when the device reports that it can neither play nor record.
test('sound belongs to what the device can use once it can play or record it', () => {
  HostDeviceActions.audioPlaybackSupported(true);
  HostDeviceActions.audioCaptureSupported(true);
  expect(getSupportedAssociationTypes()).toEqual([
    softTrigger,
    securityIntegrations,
    digitalPtz,
    audioInput,
    audioOutput,
  ]);
  HostDeviceActions.audioPlaybackSupported(false);
  HostDeviceActions.audioCaptureSupported(false);
  expect(getSupportedAssociationTypes()).toEqual([softTrigger, securityIntegrations, digitalPtz]);
});
