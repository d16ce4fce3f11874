/** Has the camera viewer of a host page show the video of a web service. The client library loads this into such a page. */
import { printDate, showError } from './display';
import { loadImage, updateLoadImagesHandlers } from './frames';
import { getCameraList, getPTZPresets } from './lists';
import { restoreViewer } from './restoreViewer';
import { initPlayback, loadCamera } from './start';
import { setXSSErrorHandler } from './supervision';
import { supplements } from './supplements';
import { unloadViewer } from './unloadViewer';
import { initialState, type Replacements } from './Viewer';

/** Points at the replacements what the host page has already set going. */
function wireUpHostCustomizations(): void {
  window.updatePrintDateInterval();
  window.updateLoadImagesHandlers();
}

const replacements: Replacements = {
  wireUpHostCustomizations,
  updateLoadImagesHandlers,
  printDate,
  loadImage,
  setXSSErrorHandler,
  getCameraList,
  getPTZPresets,
  initPlayback,
  loadCamera,
  unloadViewer,
  showError,
};

/** An element of the page is a member of `window` too, by its id, but not one of its own. */
const missing = Object.entries({ ...initialState, ...supplements }).filter(
  ([name]) => !Object.hasOwn(window, name),
);

Object.assign(window, Object.fromEntries(missing), replacements);
window.hostcustomizations = replacements;
window.addEventListener('pageshow', restoreViewer);
