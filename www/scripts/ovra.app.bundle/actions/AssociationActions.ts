import { askAs, getWish } from '@brinmoor/chain/wish';
import * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import { getCameraKey } from '../types/StoreUtils';
import { believe } from './listings';
import { watchUse } from './outdatedCalls';
import { reportOutcome } from './reportOutcome';

const logger = Logger.getLogger('AssociationActions');

/** What can happen to associations: the lists of what belongs with a camera, such as its microphone or a door. */
class AssociationActionSet {
  /**
   * Asks a recorder what belongs with a camera. One of the two actions below brings the answer.
   *
   * @param onAnswer hears whether they have come
   */
  retrieveAssociation(camera: KZWEB2.Camera, onAnswer?: (hasCome: boolean) => void) {
    const { server } = camera;
    const { associationRetrieved, retrieveAssociationError } = AssociationActions;
    const takeItems = (answer: KZWEB2.Association) =>
      believe(itemsOf(camera), (_server, listed: readonly ListedItem[]) => {
        // Where all is missing, so is its look.
        const { look } = answer.items.length > 0 ? { look: answer } : (listed[0] ?? { look: answer });
        associationRetrieved({ ...look, camera: answer.camera, items: listed.map(({ item }) => item) });
      })(server, answer.items.map(toListedItem(answer)));
    const report = reportOutcome<KZWEB2.Server, [KZWEB2.Association | null]>(
      logger,
      'retrieve association',
      server,
      (_server, association) => takeItems(association ?? new KZWEB2.Association(server, camera)),
      () => retrieveAssociationError(camera),
    );
    const isInUse = watchUse(server);
    const { rank, isWanted = () => true } = getWish();
    // A page may want those of a hundred cameras, and nobody after it.
    askAs({ rank, isWanted: () => isInUse() && isWanted() }, () =>
      camera.getAssociations((status, ...answer) => {
        onAnswer?.(status.success);
        if (status.success || isWanted()) report(status, ...answer);
      }),
    );
    return camera;
  }

  /** Brings an association without items where nothing belongs with the camera. */
  associationRetrieved(association: KZWEB2.Association) {
    return association;
  }

  retrieveAssociationError(camera: KZWEB2.Camera) {
    return camera;
  }

  /** Tells which item the user has tapped last, or that none counts any longer. */
  setTappedAssociationItem(item: KZWEB2.AssociationItem | null) {
    return item;
  }
}

const AssociationActions = appFlux.createActions(AssociationActionSet, 'AssociationActions');
export default AssociationActions;

/** By what `believe` knows the items of a camera among the lists of its recorder. */
export const itemsOf = (camera: KZWEB2.Camera) => ({
  id: `${AssociationActions.retrieveAssociation.id} ${getCameraKey(camera)}`,
});

type ListedItem = { id: string; item: KZWEB2.AssociationItem; look: KZWEB2.Association };

/** A microphone and a door may have the same id. */
const toListedItem =
  (look: KZWEB2.Association) =>
  (item: KZWEB2.AssociationItem): ListedItem => ({ id: `${item.type} ${item.id}`, item, look });
