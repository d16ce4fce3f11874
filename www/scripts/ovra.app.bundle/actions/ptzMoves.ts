import type * as KZWEB2 from '../../api-v2';
import { CameraMoves } from '../../api-v2/camera/CameraMoves';
import { Logger } from '../libs/Logger';
import { formatString } from '../libs/UiUtils';
import { UxConstants } from '../libs/UxConstants';
import { getCameraKey, isOwnedBy } from '../types/StoreUtils';
import ApplicationActions from './ApplicationActions';
import PanelActions from './PanelActions';

const logger = Logger.getLogger('PTZ');

const moves = new CameraMoves({
  keyOf: getCameraKey,
  onPlaceKnown: (view) => PanelActions.noteDigitalPtzPlace.defer(view),
  onRefusal: ({ name }, refusal) => logger.error('PTZ command', name, refusal),
  onFailure: ({ name }, answer) => {
    const texts = {
      refused: KZ._('Unable to perform action on {0}'),
      unanswered: KZ._('No answer about {0}. The action may have been carried out.'),
    };
    const message = formatString(texts[answer], [name]);
    ApplicationActions.setSnackbar.defer({ message, timeout: UxConstants.timeout.slow });
  },
});

/** Moves a camera until the next call for it, whose direction may be `none`. */
export const moveCamera = (camera: KZWEB2.Camera, direction: string): void => moves.move(camera, direction);

/** Sends a camera to one of its stored positions. */
export const goToPreset = (camera: KZWEB2.Camera, preset: Pick<KZWEB2.PtzPreset, 'id'>): void =>
  moves.goToPreset(camera, preset.id);

/**
 * Stops cameras although they are still being steered.
 *
 * @param ownerKey that of a recorder or a web service; without one, every camera stops
 */
export const stopMoves = (ownerKey = ''): void =>
  moves.stopAll((cameraKey) => !ownerKey || isOwnedBy(cameraKey, [ownerKey]));

/**
 * Calls when every command has been answered: at once, unless a camera has just moved.
 *
 * @param ownerKey that of the recorder, or the web service, whose cameras count
 */
export const afterMoves = (ownerKey: string, proceed: () => void): void =>
  moves.whenAnswered((cameraKey) => isOwnedBy(cameraKey, [ownerKey]), proceed);

/** Stops the cameras of what is about to be left, and calls when they stand still. Without a key, all cameras are meant. */
export const endMoves = (ownerKey = '', proceed = () => {}): void =>
  moves.endAll((cameraKey) => !ownerKey || isOwnedBy(cameraKey, [ownerKey]), proceed);

/** A recorder has a new log-in, and with it the chance to stop what the lost one has left on the move. */
export const resumeMoves = (server: KZWEB2.Server): void => moves.resume(server);

/** Gives false where the client library refuses a command at once. */
export const tryCommand = (camera: KZWEB2.Camera, command: () => void): boolean =>
  moves.attempt(camera, command);
