import { findKey } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import { isRefusal } from '../../api-v2/request/answers';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import { formatString } from '../libs/UiUtils';
import { UxConstants } from '../libs/UxConstants';
import type { OsdChanges, OsdSettings } from '../libs/video/OSD';
import { cameraOsdInfoToOsd, osdToCameraOsdInfo } from '../libs/video/osdConversions';
import { type Camera, recorderCameraOf } from '../types/Camera';
import { type PTZControlDirection, PTZControlDirections } from '../types/PtzTypes';
import type { StoredDocument } from '../types/StoredDocument';
import { getCameraKey } from '../types/StoreUtils';
import ApplicationActions from './ApplicationActions';
import { changeInTurn } from './changeInTurn';
import { changeOsdValues, UnansweredChange, watchOsd } from './changeOsdValues';
import { unlessOutdated, watchUse } from './outdatedCalls';
import { goToPreset, moveCamera, tryCommand } from './ptzMoves';
import { reportOutcome } from './reportOutcome';

const logger = Logger.getLogger('CameraActions');

/** Milliseconds for which on-screen text that was read counts as known. */
const UPDATE_OSD_THRESHOLD = 60_000;

/**
 * Those whose on-screen text is being read. A recorder that is switched on again lists its cameras anew, so none of them
 * waits for an answer that will be dropped.
 */
const camerasAsked = new WeakSet<KZWEB2.Camera>();

export type PtzMove = { camera: Camera; direction: PTZControlDirection };
export type FetchedPresets = { camera: Camera; presets: readonly KZWEB2.PtzPreset[] };
export type CameraPreset = { camera: Camera; preset: KZWEB2.PtzPreset };
export type CameraSpeed = { camera: KZWEB2.Camera; speed: number };
export type CameraName = { camera: Camera; name: string };
export type OsdQuestion = { camera: KZWEB2.Camera; lastUpdated?: Date };
export type OsdWish = { camera: KZWEB2.Camera; osd: OsdChanges };
export type KnownOsd = { osd: OsdSettings; key: string };

/** What can happen to a camera. */
class CameraActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Moves a camera until it is told the direction `none`. */
  ptzMove({ camera, direction }: PtzMove): PtzMove {
    const source = recorderCameraOf(camera);
    const name = findKey(PTZControlDirections, (known) => known === direction);
    if (source && name) moveCamera(source, KZWEB2.ptzDirections[name]);
    return { camera, direction };
  }

  /** Asks for the positions that a PTZ camera has stored. */
  getPtzPresets(camera: Camera) {
    const { getPtzPresetsCompleted, getPtzPresetsFailed } = CameraActions;
    const source = recorderCameraOf(camera);
    source?.getPtzPresets(
      reportOutcome(
        logger,
        'get PTZ presets',
        source.server,
        (_server, _source: KZWEB2.Camera, presets: readonly KZWEB2.PtzPreset[]) =>
          getPtzPresetsCompleted({ camera, presets: withNames(presets) }),
        () => getPtzPresetsFailed(camera),
      ),
    );
    return camera;
  }

  getPtzPresetsCompleted(fetched: FetchedPresets) {
    return fetched;
  }

  getPtzPresetsFailed(camera: Camera) {
    return camera;
  }

  /** Moves a PTZ camera to one of its stored positions. */
  recallPtzPreset({ camera, preset }: CameraPreset): CameraPreset {
    const source = recorderCameraOf(camera);
    if (source) goToPreset(source, preset);
    return { camera, preset };
  }

  setPtzSpeed({ camera, speed }: CameraSpeed): CameraSpeed {
    tryCommand(camera, () => camera.setPtzSpeed(speed));
    return { camera, speed };
  }

  /** Also for the camera behind the views, which has a speed for those to come, and may have a motor with its own. */
  setDigitalPtzSpeed({ camera, speed }: CameraSpeed): CameraSpeed {
    if (camera.sourceCamera !== camera) tryCommand(camera, () => camera.setPtzSpeed(speed));
    return { camera, speed };
  }

  /** Gives a camera another name on its recorder. */
  setCameraName({ camera, name }: CameraName): CameraName {
    const source = recorderCameraOf(camera);
    if (!source) {
      const { sourceType } = camera;
      logger.warn(`Tried to set camera name on invalid camera source type. (SourceType: ${sourceType})`);
      return { camera, name };
    }
    const isStillInUse = watchUse(source.server);
    changeInTurn(source, async () => {
      if (!isStillInUse()) return;
      const status = await new Promise<KZWEB2.ResponseStatus>((resolve) => {
        source.setName(resolve, name);
      });
      if (!isStillInUse()) return;
      if (status.success) return CameraActions.setCameraNameSuccess({ camera, name });
      CameraActions.setCameraNameFailure(status.errorText);
      tell(isRefusal(status) ? KZ._('Failed to change camera name.') : describeSilence(source));
    });
    return { camera, name };
  }

  setCameraNameSuccess(renamed: CameraName) {
    return renamed;
  }

  setCameraNameFailure(errorText: string) {
    logger.error('Failed to change the camera name.', errorText);
  }

  /** Reads the on-screen text of a camera, unless that was done within the last minute or is under way. */
  getOsdInfo({ camera, lastUpdated }: OsdQuestion): OsdQuestion | undefined {
    const isKnown = lastUpdated && Date.now() - lastUpdated.getTime() <= UPDATE_OSD_THRESHOLD;
    const { sourceCamera } = camera;
    if (isKnown || camerasAsked.has(sourceCamera)) return undefined;
    const { osdSuccess, osdFailure, getOsdInfoFailed } = CameraActions;
    const isUnchanged = watchOsd(sourceCamera);
    const report = unlessOutdated(
      sourceCamera.server,
      ({ errorText }: KZWEB2.ResponseStatus, info?: KZWEB2.CameraOsdInfo) => {
        if (!isUnchanged()) return; // what was written since is newer, and known
        if (info) return osdSuccess(toKnownOsd(camera, info));
        getOsdInfoFailed(camera);
        osdFailure(errorText);
      },
    );
    camerasAsked.add(sourceCamera);
    sourceCamera.config.getOsdInfo((status, info) => {
      camerasAsked.delete(sourceCamera);
      report(status, info);
    }, true);
    return { camera, lastUpdated };
  }

  getOsdInfoFailed(camera: KZWEB2.Camera) {
    return camera;
  }

  /** Changes what is given of a camera's on-screen text, and leaves the rest as it is on the recorder. */
  setOsdInfo({ camera, osd }: OsdWish): OsdWish {
    const { osdSuccess, osdFailure } = CameraActions;
    changeOsdValues(camera.sourceCamera, osdToCameraOsdInfo(osd)).then(
      (written) => written && osdSuccess(toKnownOsd(camera, written)),
      (failure: Error) => {
        osdFailure(failure.message);
        const isUnanswered = failure instanceof UnansweredChange;
        tell(isUnanswered ? describeSilence(camera) : KZ._('Failed to change the display settings.'));
      },
    );
    return { camera, osd };
  }

  osdSuccess(known: KnownOsd) {
    return known;
  }

  osdFailure(errorText: string) {
    return errorText;
  }
}

const CameraActions = appFlux.createActions(CameraActionSet, 'CameraActions');
export default CameraActions;

/** What the client library calls a preset for which the recorder has no name. */
const { name: NO_NAME } = new KZWEB2.PtzPreset();

function withNames(presets: readonly KZWEB2.PtzPreset[]): KZWEB2.PtzPreset[] {
  let unnamed = 0;
  return presets.map(({ id, name }) => {
    if (name && name !== NO_NAME) return new KZWEB2.PtzPreset(id, name);
    unnamed += 1;
    return new KZWEB2.PtzPreset(id, formatString(KZ._('Unnamed Preset {0}'), [unnamed]));
  });
}

/** A digital-PTZ view shows the text of its camera. */
const toKnownOsd = ({ sourceCamera }: KZWEB2.Camera, info: KZWEB2.CameraOsdInfo): KnownOsd => ({
  osd: cameraOsdInfoToOsd(info),
  key: getCameraKey(sourceCamera),
});

const describeSilence = ({ name }: KZWEB2.Camera) =>
  formatString(KZ._('No answer about {0}. The action may have been carried out.'), [name]);

const tell = (message: string) =>
  ApplicationActions.setSnackbar.defer({ message, timeout: UxConstants.timeout.slow });
