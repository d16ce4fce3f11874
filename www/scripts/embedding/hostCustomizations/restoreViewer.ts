import { findCamera } from './lists';
import { resumeSearch } from './playback';
import { isRecording } from './Viewer';

/** A browser may keep a page that is left, and bring it back as it was. What ended with the page begins anew. */
export function restoreViewer({ persisted }: PageTransitionEvent): void {
  if (!persisted || !window.isUnloaded) return;
  window.isUnloaded = false;
  if (!window.kzweb.isPassThroughServer(window.s_I)) {
    location.reload(); // only the host page can log in
    return;
  }
  if (window.camera === -1) findCamera();
  if (isRecording()) resumeSearch();
  else window.loadImage(false);
}
