/*
 * Sets what recordings there are and how retrieval and exports go wrong, and counts the searches
 * and exports that are open. Some settings belong to one recorder or device, others to the whole
 * site.
 */
import { findCameraOn, findDevice } from '../findDevice';
import type { Site } from '../Site';
import type { RecordingSteering } from './RecordingSteering';

export const steerRecordings = (site: Site): RecordingSteering => ({
  setRecordings(recorder, device, stretches) {
    const recording =
      'camera' in device
        ? findCameraOn(site, recorder, device.camera)
        : findDevice(site.findRecorder(recorder).audioDevices, device.microphone);
    recording.stretches = stretches;
  },
  setWritingTime(recorder, milliseconds) {
    site.findRecorder(recorder).writingTime = milliseconds;
  },
  setNoFrame(noFrame) {
    site.noFrame = noFrame;
  },
  setClips(recorder, camera, clips) {
    findCameraOn(site, recorder, camera).archivedClips = clips;
  },
  addCloudCameras(count) {
    site.foreignCloudCameras = count;
  },
  stopRetrieval(part, reason) {
    // One stop is kept at a time, so a new one replaces the last.
    site.retrieval.stop = { part, reason };
  },
  openSearches: () => site.sessions.countSearches(),
  openExports: () => site.exports.count,
  failExports: (part) => site.exports.failAt(part),
});
