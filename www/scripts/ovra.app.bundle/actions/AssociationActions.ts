import { takeTurn } from '@brinmoor/renderer';
import * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import { watchUse } from './outdatedCalls';
import { reportOutcome } from './reportOutcome';

const logger = Logger.getLogger('AssociationActions');

/** What can happen to associations: the lists of what belongs with a camera, such as its microphone or a door. */
class AssociationActionSet {
  /** Asks a recorder what belongs with a camera. One of the two actions below brings the answer. */
  retrieveAssociation(camera: KZWEB2.Camera) {
    const { server } = camera;
    const { associationRetrieved, retrieveAssociationError } = AssociationActions;
    const report = reportOutcome<KZWEB2.Server, [KZWEB2.Association | null]>(
      logger,
      'retrieve association',
      server,
      (_server, association) => associationRetrieved(association ?? new KZWEB2.Association(server, camera)),
      () => retrieveAssociationError(camera),
    );
    void askInTurn(camera, report);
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

/** A page may want the associations of a hundred cameras at once, which must not hold up a command. */
async function askInTurn(
  camera: KZWEB2.Camera,
  report: KZWEB2.Callback<[KZWEB2.Association | null]>,
): Promise<void> {
  const isStillInUse = watchUse(camera.server);
  const endTurn = await takeTurn(camera.server.service.url(), new AbortController().signal);
  if (!isStillInUse()) return endTurn();
  camera.getAssociations((...answer) => {
    endTurn();
    report(...answer);
  });
}
