import type * as KZWEB2 from '../../../api-v2';
import { findById } from '../../../api-v2/server/find';
import { getClientViewForPanelGroup } from '../../libs/video/PanelGroupUtils';
import { type ClientView, filterClientView, toAudioMember } from '../../types/ClientView';
import type { LiveCamera } from '../../types/LiveCamera';
import { getServerKey, isOwnedBy } from '../../types/StoreUtils';
import type { ClientViewData } from '../../types/ViewData';
import { withCameras } from './groupChanges';
import type { PanelGroup } from './PanelGroup';

/*
 * At the start the whole live view of the run before is waiting. Each camera and audio device keeps its place, and
 * stays in what is stored, until it is shown again, or gone from its recorder, or the user has decided otherwise.
 * So a recorder that is out of reach once loses nothing, and one that answers late disturbs nothing.
 */

type Test = Parameters<typeof filterClientView>[1];

const without = (isOver: Test) => (view: ClientView) =>
  filterClientView(view, (reference, place) => !isOver(reference, place));

/** The changes of a waiting view. */
export const stopWaiting = {
  forAll: () => undefined,

  forSlotsOf: (cameras: readonly LiveCamera[]) =>
    without((_, place) => cameras.some(({ slot }) => slot === place)),

  forAudio: (direction: 'input' | 'output') => without((_, place) => place === direction),

  forOwners: (ownerKeys: readonly string[]) => without(({ serverKey }) => isOwnedBy(serverKey, ownerKeys)),

  forUnlistedCameras: (server: KZWEB2.Server, listed: readonly KZWEB2.Camera[]) =>
    without(
      ({ serverKey, item }, place) =>
        typeof place === 'number' && serverKey === getServerKey(server) && !findById(listed, item),
    ),

  /** The speaker goes in any case: no start brings one back. */
  forUnlistedAudio: (server: KZWEB2.Server, listed: readonly KZWEB2.AudioDevice[]) =>
    without(
      ({ serverKey, item }, place) =>
        serverKey === getServerKey(server) &&
        (place === 'output' || (place === 'input' && !findById(listed, item))),
    ),
};

/** Shows those parts of a restored view whose places are still waiting for them. */
export function restoreFrom(
  { layout, cameras, audio }: ClientViewData,
  waiting: ClientView,
  group: PanelGroup,
) {
  const returning = cameras.filter(({ slot }) => waiting.items.some(({ index }) => index === slot));
  const audioInput = (waiting.audio?.input && audio?.source) || group.audioInput;
  const others = stopWaiting.forSlotsOf(returning)(waiting);
  return {
    group: withCameras({ ...group, layout, audioInput }, [...group.cameras, ...returning]),
    stillWaiting: audio ? stopWaiting.forAudio('input')(others) : others,
  };
}

/** What a group shows, together with what it is waiting for. Nothing for a group that has never shown anything. */
export function getStoredView(group: PanelGroup, waiting?: ClientView): ClientView | undefined {
  const shown = getClientViewForPanelGroup(group.layout?.name ?? '', group);
  if (!waiting) return group.layout || shown.items.length > 0 || shown.audio ? shown : undefined;
  const { input, output } = { ...waiting.audio, ...shown.audio };
  return {
    ...waiting,
    items: [...shown.items, ...waiting.items].toSorted((one, other) => one.index - other.index),
    ...toAudioMember(input, output),
  };
}
