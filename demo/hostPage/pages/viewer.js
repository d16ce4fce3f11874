// A viewer of a few lines. All of it is global, so that the web service's functions can take over.
var camera = -1;
var search = -1;
var isPaused = false;
var dateTimer = -1;
var s_I = '';
var vmsCameraUID = '';
var imgTag;

/** Tells what the page around the viewer wants to see. */
function getArgs() {
  const { time } = parent.wanted;
  return time ? { time } : {};
}

/** The page around the viewer knows the system already. */
function getServerList() {
  s_I = parent.wanted.server;
  vmsCameraUID = parent.wanted.camera;
  getCameraList();
}

function getCameraList() {
  kzweb.getList(s_I, (cameras) => {
    camera = cameras.find(({ id }) => `${id}` === vmsCameraUID);
    loadImage();
    offerPresets();
  });
}

function loadCamera() {
  imgTag = new Image();
  imgTag.id = 'camera_image';
  imgTag.alt = '';
  imgTag.onload = loadImage;
  document.getElementById('liveVideoSpan').replaceChildren(imgTag);
  kzweb.setXSS(kz_URL);
  getServerList();
  dateTimer = setInterval(printDate, 1000);
}

function loadImage() {
  imgTag.src = kz_URL + camera.pull(640, 360, 5);
}

function printDate() {
  document.getElementById('cameraTime').textContent = new Date().toLocaleTimeString();
}

/** Has the page around the viewer offer the camera's presets, which takes the web service's functions. */
function offerPresets() {
  if (camera.ptz && window.getPTZPresets) getPTZPresets();
}

/** Calls back once the web service's functions have taken the place of those above. */
function whenReplaced(act) {
  if (window.hostcustomizations) act();
  else setTimeout(whenReplaced, 50, act);
}

/** Shows what the page around the viewer wants to see by now. */
function showWanted() {
  whenReplaced(() => loadCamera());
}

// Not earlier: while one picture follows another, a page never counts as loaded.
window.addEventListener('load', () => {
  kzweb.key = parent.kzweb.key;
  const mustWait = new URLSearchParams(location.search).has('wait');
  if (mustWait || parent.wanted.time) showWanted();
  else {
    loadCamera();
    whenReplaced(offerPresets);
  }
});
window.addEventListener('pagehide', () => window.unloadViewer?.());
