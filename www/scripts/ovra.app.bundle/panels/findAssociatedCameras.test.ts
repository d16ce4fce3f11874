/*
 * Runs the choice of associated cameras on hand-made recorder data, without any requests. One list
 * of cameras and one of associations serve all the cases, which differ in what is passed on.
 * `find` reduces each result to names, a camera first and its further streams after it.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '../../api-v2';
import { findAssociatedCameras } from './findAssociatedCameras';

test('of the cameras around something, the first four are shown, each with its further streams', () => {
  const { audioInput, audioOutput, softTrigger } = KZWEB2.associationType;
  const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.test'), 'Gate', '1', false);
  const cameras = [1, 2, 3, 4, 5, 6].map((id) => new KZWEB2.Camera(server, id, 0, `${id}`));
  const stream = Object.assign(new KZWEB2.Camera(server, 21, 0, '21'), { parentId: '2' });
  const stray = Object.assign(new KZWEB2.Camera(server, 11, 0, '11'), { parentId: 1 });
  const listed = [...cameras, stream, stray];
  const relate = (camera: KZWEB2.Camera, type: number = audioInput) =>
    new KZWEB2.Association(server, camera, '', [new KZWEB2.AssociationItem('7', type)]);
  // Camera 1 is tied to the id 7 by a soft trigger alone, a type that `device` lacks, so it must
  // not be found.
  const [first, ...others] = listed;
  const associations = [...(first ? [relate(first, softTrigger)] : []), ...others.map((one) => relate(one))];
  const device = { types: [audioInput, audioOutput], ids: [6, 7] };
  const find = (...given: Parameters<typeof findAssociatedCameras>) =>
    findAssociatedCameras(...given).map(({ camera }) => [camera, ...camera.children].map(({ name }) => name));

  // The associations come reversed, yet the result keeps the order of the cameras. Camera 6
  // matches too, but is the fifth. The ids match although one side has numbers and the other
  // strings.
  expect(find(device, associations.toReversed(), listed)).toEqual([['2', '21'], ['3'], ['4'], ['5']]);
  const third = cameras.slice(2, 3);
  expect(
    find(
      device,
      third.map((camera) => relate(camera, audioOutput)),
      listed,
    ),
  ).toEqual([['3']]);
  expect(find(device, associations, third)).toEqual([['3']]);

  // Another device has a thing of the id 7, too, which the last camera alone is not associated with.
  const own = cameras
    .slice(5)
    .map((camera) => new KZWEB2.Association(server, camera, '', [new KZWEB2.AssociationItem(6, audioInput)]));
  // Only the id 6 is certain here, so camera 6 moves to the front and camera 5 now falls to the
  // limit of four.
  expect(find({ ...device, ambiguousIds: ['7'] }, [...associations, ...own], listed)).toEqual([
    ['6'],
    ['2', '21'],
    ['3'],
    ['4'],
  ]);
});
