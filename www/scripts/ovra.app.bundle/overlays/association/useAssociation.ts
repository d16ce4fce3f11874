import { useEffect, useState } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import AssociationActions from '../../actions/AssociationActions';
import { RequestStatusTypes } from '../../libs/RequestStatusTypes';
import { UxConstants } from '../../libs/UxConstants';
import { isSame, useStores } from '../../libs/useStores';
import AssociationStore from '../../stores/AssociationStore';
import FrameStore from '../../stores/FrameStore';
import { recorderCameraOf } from '../../types/Camera';
import { followAssociations } from '../../utils/followAssociations';
import type { OverlayProps } from '../OverlayProps';

type Panel = Pick<Partial<OverlayProps>, 'id' | 'camera' | 'slot'>;

/**
 * What belongs with a panel's camera. It is asked for once there is a picture, which must not wait for it.
 *
 * @param isInFocus asks again, though it is known: somebody may have changed it on the recorder
 */
export function useAssociation(
  { id = '', camera, slot = 0 }: Panel,
  isInFocus = false,
): KZWEB2.Association | undefined {
  const source = camera && recorderCameraOf(camera);
  const isTime = useIsAfterPicture(id, slot);
  useEffect(() => (isTime && source ? followAssociations([source]) : undefined), [isTime, source]);
  useEffect(() => {
    const isKnown = source && AssociationStore.getRequestState(source) === RequestStatusTypes.succeeded;
    if (isTime && isInFocus && isKnown) AssociationActions.retrieveAssociation.defer(source);
  }, [isTime, source, isInFocus]);
  return useStores(() => source && AssociationStore.getAssociation(source), isSame);
}

/** Whether a panel has shown a picture, or none has come for a while. */
function useIsAfterPicture(id: string, slot: number): boolean {
  const [isAfter, setIsAfter] = useState(() => FrameStore.getFrameTimeForSlot(id, slot) !== undefined);
  useEffect(() => {
    if (isAfter) return;
    const end = () => setIsAfter(true);
    const stopListening = FrameStore.listenToSlot(id, slot, end);
    const timer = setTimeout(end, UxConstants.timeout.medium);
    return () => {
      stopListening();
      clearTimeout(timer);
    };
  }, [isAfter, id, slot]);
  return isAfter;
}
