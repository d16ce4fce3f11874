/*
 * Lets whoever steers the demo site change its cameras and ask about them. Each method works on
 * the shared `site`: it looks up the recorder or camera there and reads or writes it in place, so
 * a change holds for whatever else reads the same site. A change of status does more than that, as
 * it also begins events for motion and loss that have newly set in.
 */
import { EventMonitorLinkSourceTypes } from '../../www/scripts/api-v2/head/eventTypes';
import { clips } from '../clips/clips';
import { clipOfTraits } from '../clips/h264Traits';
import { madeOn, viewsOn } from '../digitalViews';
import { begin } from '../events/beginnings';
import { findCameraOn } from '../findDevice';
import { headOf } from '../ptzHeads';
import type { Site } from '../Site';
import type { CameraSteering } from './CameraSteering';
import { defaultOsd } from './cameraSettings';

const { VideoMotion, VideoLoss } = EventMonitorLinkSourceTypes;

export const steerCameras = (site: Site): CameraSteering => ({
  setCameraStatus(recorder, id, { motion, loss }) {
    const camera = findCameraOn(site, recorder, id);
    // Has to be worked out before the fields below are overwritten, since it compares the new
    // status with the old one: motion that was there already begins no second event.
    const beginnings = [
      ...(motion && !camera.hasMotion ? [VideoMotion] : []),
      ...(loss && !camera.hasNoVideo && camera.signal?.lostAt === undefined ? [VideoLoss] : []),
    ];
    camera.hasMotion = motion;
    // Can clear the flag but not set it, as `&&=` writes only where the flag was true before.
    camera.hasNoVideo &&= loss;
    // A loss that goes on keeps the moment at which it began; a signal that is back clears it.
    if (camera.signal) camera.signal.lostAt = loss ? (camera.signal.lostAt ?? Date.now()) : undefined;
    for (const type of beginnings) {
      begin(site, { recorder: site.findRecorder(recorder).id, type, id: camera.id });
    }
  },
  limitFormats(...formats) {
    site.formats = formats;
  },
  hideResolution(recorder, id) {
    findCameraOn(site, recorder, id).hidesResolution = true;
  },
  numberedCameras: () =>
    site.recorders.flatMap((recorder) =>
      recorder.cameras
        .filter(({ isNumbered }) => isNumbered)
        .map(({ id, name, parent, clip, h264Traits = [] }) => {
          // A clip that fits the H.264 traits goes before the camera's own. Where there is
          // neither, `firstNumber` is undefined.
          const sent = clipOfTraits(h264Traits) ?? clip;
          return {
            recorder: recorder.id,
            camera: id,
            name,
            parent,
            firstNumber: sent && clips[sent].firstNumber,
          };
        }),
    ),
  getCameraSettings(recorder, id) {
    const camera = findCameraOn(site, recorder, id);
    const { name, osd = defaultOsd } = camera;
    return { name, osd, speeds: headOf(camera)?.speeds };
  },
  getPtzPosition(recorder, id) {
    const head = headOf(findCameraOn(site, recorder, id));
    if (!head) throw new Error(`Camera ${id} doesn't move.`);
    return head.positionAt(Date.now());
  },
  ptzCommands: () => site.ptzCommands,
  openViews(id) {
    const recorder = site.findRecorder(id);
    // A view counts while its `s` is the recorder's own id or a session that the site still knows.
    const isOpen = (s: string) => s === `${recorder.id}` || site.sessions.recorderOf(s) !== undefined;
    return viewsOn(recorder)
      .filter(({ s }) => isOpen(s))
      .map(({ camera, source, type, speeds }) => ({ id: camera.id, camera: source.id, kind: type, speeds }));
  },
  madeViews: (recorder) => madeOn(site.findRecorder(recorder)),
});
