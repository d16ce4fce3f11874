import { useEffect } from 'react';
import type * as KZWEB2 from '../../api-v2';
import AssociationActions from '../actions/AssociationActions';
import PanelActions from '../actions/PanelActions';
import { runLater } from '../libs/flux/runLater';
import { RequestStatusTypes } from '../libs/RequestStatusTypes';
import { useStores } from '../libs/useStores';
import { getLayoutForNumCameras } from '../libs/video/VideoUtils';
import AssociationStore from '../stores/AssociationStore';
import CameraStore from '../stores/CameraStore';
import type { LiveCamera } from '../types/LiveCamera';
import { getCameraKey } from '../types/StoreUtils';
import { type AssociationTarget, findAssociatedCameras } from './findAssociatedCameras';

/**
 * Has a panel group show the cameras that are associated with something, for as long as the component is there. Gives
 * whether there are any.
 */
export function useAssociatedCameras(target: AssociationTarget | undefined, groupId: string): boolean {
  // The stores make new records of the same cameras, and the keys tell whether they are the same.
  const cameraKeys = useStores(() => describe(findCameras(target)));
  const unaskedKeys = useStores(() => findUnasked(target).map(getCameraKey).join());

  // biome-ignore lint/correctness/useExhaustiveDependencies: it follows what the keys stand for
  useEffect(() => {
    // All at once: each request changes the keys, and those that still wait would be asked about again.
    runLater(() => {
      for (const camera of findUnasked(target)) AssociationActions.retrieveAssociation(camera);
    });
  }, [unaskedKeys]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: as above
  useEffect(() => {
    const cameras = findCameras(target);
    const layout = getLayoutForNumCameras(cameras.length);
    if (layout) PanelActions.setLayout.defer({ id: groupId, layout });
    PanelActions.setCameras.defer({ id: groupId, cameras });
  }, [groupId, cameraKeys]);
  useEffect(() => () => PanelActions.setCameras.defer({ id: groupId, cameras: [] }), [groupId]);

  return cameraKeys !== '';
}

const listCameras = ({ server }: AssociationTarget) =>
  CameraStore.getSourceCameras(server, { disabled: true });

const findCameras = (target?: AssociationTarget): readonly LiveCamera[] =>
  target
    ? findAssociatedCameras(target, AssociationStore.getAssociations(target.server), listCameras(target))
    : [];

/** Those of which nobody knows so far what belongs with them. */
const findUnasked = (target?: AssociationTarget): readonly KZWEB2.Camera[] =>
  target
    ? listCameras(target).filter(
        (camera) => AssociationStore.getRequestState(camera) === RequestStatusTypes.notRequested,
      )
    : [];

const describe = (shown: readonly LiveCamera[]): string =>
  shown.flatMap(({ camera }) => [camera, ...camera.children].map(({ key }) => key)).join();
