import { partition } from 'es-toolkit';
import { useEffect } from 'react';
import type * as KZWEB2 from '../../api-v2';
import PanelActions from '../actions/PanelActions';
import ServerActions from '../actions/ServerActions';
import { useStores } from '../libs/useStores';
import { getLayoutForNumCameras } from '../libs/video/VideoUtils';
import AssociationStore from '../stores/AssociationStore';
import { getServerProgress } from '../stores/aggregators/fetchProgress';
import CameraStore from '../stores/CameraStore';
import { getCameraKey } from '../types/StoreUtils';
import { followAssociations, getAssociationState, renewAssociations } from '../utils/followAssociations';
import {
  type AssociatedCamera,
  type AssociationTarget,
  findAssociatedCameras,
} from './findAssociatedCameras';

type AssociatedCameras =
  /** `none` only where the recorder has told so. */
  | { state: 'asking' | 'failed' | 'none' }
  /** With the names of those that may belong to something else. */
  | { state: 'shown'; uncertainNames: readonly string[] };

/**
 * Has a panel group show the cameras that are associated with something, for as long as the component is there. Gives
 * whether there are any.
 */
export function useAssociatedCameras(
  target: AssociationTarget | undefined,
  groupId: string,
): AssociatedCameras {
  // The stores make new records of the same cameras, and the keys tell whether they are the same.
  const cameraKeys = useStores(() => describe(findCameras(target)));
  const listedKeys = useStores(() => listCameras(target).map(getCameraKey).join());
  const uncertainNames = useStores(() =>
    findCameras(target).flatMap(({ camera, isUncertain }) => (isUncertain ? camera.name : [])),
  );
  const state = useStores(() => getState(target));

  // biome-ignore lint/correctness/useExhaustiveDependencies: it follows what the keys stand for
  useEffect(() => {
    const listed = listCameras(target);
    const shownKeys = findCameras(target).map(({ camera }) => camera.key);
    const [shown, others] = partition(listed, (camera) => shownKeys.includes(getCameraKey(camera)));
    const stops = [renewAssociations(shown, others), followAssociations(listed, true)];
    return () => {
      for (const stop of stops) stop();
    };
  }, [listedKeys]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: as above
  useEffect(() => {
    const cameras = findCameras(target).map(({ camera }, slot) => ({ camera, slot }));
    const layout = getLayoutForNumCameras(cameras.length);
    if (layout) PanelActions.setLayout.defer({ id: groupId, layout });
    PanelActions.setCameras.defer({ id: groupId, cameras });
  }, [groupId, cameraKeys]);
  useEffect(() => () => PanelActions.setCameras.defer({ id: groupId, cameras: [] }), [groupId]);

  if (cameraKeys) return { state: 'shown', uncertainNames };
  return { state: state === 'known' ? 'none' : state };
}

/** The recorder may have yet to list the cameras themselves. */
function getState(target?: AssociationTarget): 'asking' | 'failed' | 'known' {
  const listed = target ? getServerProgress(target.server, ServerActions.fetchCameras) : 'complete';
  if (listed === 'loading') return 'asking';
  return listed === 'complete' ? getAssociationState(listCameras(target)) : 'failed';
}

const listCameras = (target?: AssociationTarget): readonly KZWEB2.Camera[] =>
  target ? CameraStore.getSourceCameras(target.server, { disabled: true }) : [];

const findCameras = (target?: AssociationTarget): readonly AssociatedCamera[] =>
  target
    ? findAssociatedCameras(target, AssociationStore.getAssociations(target.server), listCameras(target))
    : [];

const describe = (shown: readonly AssociatedCamera[]): string =>
  shown.flatMap(({ camera }) => [camera, ...camera.children].map(({ key }) => key)).join();
