import { useEffect } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import AssociationActions from '../../actions/AssociationActions';
import PanelActions from '../../actions/PanelActions';
import { runLater } from '../../libs/flux/runLater';
import { RequestStatusTypes } from '../../libs/RequestStatusTypes';
import { useStores } from '../../libs/useStores';
import { getLayoutForNumCameras } from '../../libs/video/VideoUtils';
import AssociationStore from '../../stores/AssociationStore';
import CameraStore from '../../stores/CameraStore';
import type { LiveCamera } from '../../types/LiveCamera';
import { getCameraKey } from '../../types/StoreUtils';
import { findAssociatedCameras } from './findAssociatedCameras';

const STORES = [AssociationStore, CameraStore];

/**
 * Has a panel group show the cameras that belong with an audio device, for as long as the page is there. Gives whether
 * there are any.
 */
export function useAssociatedCameras(device: KZWEB2.AudioDevice | undefined, groupId: string): boolean {
  // The stores make new records of the same cameras, and the keys tell whether they are the same.
  const cameraKeys = useStores(STORES, () => describe(findCameras(device)));
  const unaskedKeys = useStores(STORES, () => findUnasked(device).map(getCameraKey).join());

  // biome-ignore lint/correctness/useExhaustiveDependencies: it follows what the keys stand for
  useEffect(() => {
    // All at once: each request changes the keys, and those that still wait would be asked about again.
    runLater(() => {
      for (const camera of findUnasked(device)) AssociationActions.retrieveAssociation(camera);
    });
  }, [unaskedKeys]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: as above
  useEffect(() => {
    const cameras = findCameras(device);
    const layout = getLayoutForNumCameras(cameras.length);
    if (layout) PanelActions.setLayout.defer({ id: groupId, layout });
    PanelActions.setCameras.defer({ id: groupId, cameras });
  }, [groupId, cameraKeys]);
  useEffect(() => () => PanelActions.setCameras.defer({ id: groupId, cameras: [] }), [groupId]);

  return cameraKeys !== '';
}

const listCameras = ({ server }: KZWEB2.AudioDevice) =>
  CameraStore.getSourceCameras(server, { disabled: true });

const findCameras = (device?: KZWEB2.AudioDevice): readonly LiveCamera[] =>
  device
    ? findAssociatedCameras(device, AssociationStore.getAssociations(device.server), listCameras(device))
    : [];

/** Those of which nobody knows so far what belongs with them. */
const findUnasked = (device?: KZWEB2.AudioDevice): readonly KZWEB2.Camera[] =>
  device
    ? listCameras(device).filter(
        (camera) => AssociationStore.getRequestState(camera) === RequestStatusTypes.notRequested,
      )
    : [];

const describe = (shown: readonly LiveCamera[]): string =>
  shown.flatMap(({ camera }) => [camera, ...camera.children].map(({ key }) => key)).join();
