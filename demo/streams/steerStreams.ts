/*
 * Hands each steering call to the site's streams; a pause is one flag there, which outlets look up
 * when asked, so later sockets obey it too.
 */
import type { Site } from '../Site';
import type { StreamSteering } from './StreamSteering';

export const steerStreams = (site: Site): StreamSteering => ({
  openStreams: () => site.streams.count,
  openStreamsByCamera: (recorder) => site.streams.countByCamera(site.findRecorder(recorder)),
  pauseStreams() {
    site.streams.isPaused = true;
  },
  resumeStreams() {
    site.streams.isPaused = false;
  },
  disturbStreams: (fault) => site.streams.disturb(fault),
  switchClips: () => site.streams.switchClips(),
});
