/*
 * Puts a finished search into the shared state and then publishes the messages that go with it.
 * The state is set first, so that subscribers who read it find the new search. Inputs and
 * selections are told in any case, the metadata only if there is a camera.
 */
import { deviceClock } from '@brinmoor/recordings';
import type { Camera } from '../../../api-v2/video/Camera';
import { Metadata, MetadataInformation } from '../../../api-v2/video/Metadata';
import { publish } from '../../core/bus';
import type { Searched } from '../../core/records';
import { state } from '../../state/state';

type Options = Partial<Omit<Searched, 'cameras' | 'server'>> & { areSelected?: readonly boolean[] };

/** Has a search of these cameras in effect, and tells of it as a search does. Without any camera, there is none. */
export function tellSearched(
  cameras: readonly Camera[],
  { areSelected = cameras.map(() => true), ...further }: Options = {},
): void {
  const [camera] = cameras;
  const metadata = new Metadata(cameras.map((one) => new MetadataInformation(one)));
  const rest = { audioInputs: [], start: new Date(0), end: new Date(1), clock: deviceClock, metadata };
  // The first camera decides the server. `further` comes last and so can replace any default, such
  // as the range of one millisecond.
  state.searched = camera && { server: camera.server, cameras, ...rest, ...further };
  // Flags go by position: [false, true] selects only the second camera, and a camera without a
  // flag isn't selected.
  state.selected = new Set(cameras.filter((_camera, index) => areSelected[index]));
  const { audioInputs = [] } = state.searched ?? {};
  publish('searchInputsSet', [...cameras], [...audioInputs]);
  publish(
    'searchInputsSelectionsUpdated',
    [...areSelected],
    [...cameras],
    audioInputs.map(() => false),
    [...audioInputs],
  );
  if (!state.searched) return;
  const { server, start, end, clock } = state.searched;
  publish(
    'searchMetadataRetrieved',
    state.searched.metadata,
    start,
    end,
    clock.isOfRecorder,
    server.gmtOffset,
  );
}
