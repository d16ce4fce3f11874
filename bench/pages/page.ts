/*
 * Puts the benchmark's functions on the window.
 */
import './pendingTimers';
import '../../www/scripts/globals';
import { bringUp } from './connections';
import { mountPanels, showFrames, writeTexts } from './dispatch';
import { layerNames, openAndClose } from './layers';
import { loadAndWriteBack } from './storage';

/** What the benchmark calls in this page. */
Object.assign(window, {
  mountPanels,
  showFrames,
  writeTexts,
  loadAndWriteBack,
  bringUp,
  layerNames,
  openAndClose,
});
// Comes last, so the title says ready only once the functions can be called.
document.title = 'ready';
