/** The forms in which the web service offers a camera's pictures. */
export const cameraFormats = {
  /** The camera's own JPEG frames, passed through unchanged. */
  jpeg: 'jpeg',
  /** JPEG made by the web service at a requested size and quality. */
  transcodedJpeg: 'transcodedJpeg',
  mpeg1: 'mpeg1',
  mpeg2: 'mpeg2',
  h263: 'h263',
  mpeg4: 'mpeg4',
  h264: 'h264',
} as const;

/** The sizes in which the web service keeps a small picture of each camera. */
export const cameraThumbnailSizes = {
  size80x80: '80x80',
  size128x128: '128x128',
  size200x200: '200x200',
} as const;

/** How a camera is steered; `digital` marks a view that the web service cuts out of another camera's picture. */
export const ptzTypes = { none: 'none', standard: 'standard', digital: 'digital' } as const;

/** Where a camera moves; `none` stops it. */
export const ptzDirections = {
  none: 'none',
  up: 'up',
  down: 'down',
  left: 'left',
  right: 'right',
  upLeft: 'upLeft',
  upRight: 'upRight',
  downLeft: 'downLeft',
  downRight: 'downRight',
  zoomIn: 'zoomIn',
  zoomOut: 'zoomOut',
} as const;

/** The kinds of digital-PTZ views; `normal` is a movable rectangle. */
export const digitalPtzTypes = {
  normal: 'normal',
  dewarp: 'dewarp',
  panorama: 'panorama',
  dualView: 'dualView',
} as const;

/** How an audio device codes its sound. `pcm` is G.711 mu-law at the device's sample rate. */
export const audioDeviceNativeFormatTypes = {
  none: -1,
  pcm: 0,
  adpcm: 1,
  mp2: 2,
  mp3: 3,
  aac: 4,
  g726: 5,
} as const;

/**
 * How sound is listened to: `raw` is one channel of 16-bit samples at the device's rate, `native` as it codes it. The
 * others are what browsers play by themselves; `ogg` is Vorbis.
 */
export const audioInputStreamFormatTypes = {
  raw: 'raw',
  native: 'native',
  mp3: 'mp3',
  ogg: 'ogg',
  opus: 'opus',
} as const;

/** How talk-back is sent: in the same forms as sound that is listened to. */
export const audioOutputStreamFormatTypes = { raw: 'raw', native: 'native' } as const;

export const videoExportFormatTypes = {
  ps: 'ps',
  avi: 'avi',
  /** A program file that brings its own player. */
  eplayer: 'eplayer',
  psZip: 'ps_zip',
  mp4: 'mp4',
  psx: 'psx',
  mov: 'mov',
} as const;

/** What a display of other clients' content can show. */
export const VideoPushCapabilities = {
  liveVideo: 0,
  liveAudio: 1,
  liveSerial: 2,
  liveDigitalPtz: 3,
  liveTours: 4,
  liveCustomLayouts: 5,
  liveFullScreen: 6,
  liveMaps: 7,
} as const;

export const VideoPushApplications = { web: 0, mobile: 1 } as const;

/** What one client can change on the display of another. */
export const VideoPushDisplaySettings = { fullScreen: 0, hideToolbar: 1, hideNavbar: 2 } as const;

export const VideoPushMessageTypes = {
  invalid: -1,
  displaySettings: 0,
  liveViews: 1,
  liveTours: 2,
} as const;

/** How far a message has come: "Sent" says that its display has taken it. */
export const VideoPushStatuses = { notSent: '', pending: 'Pending', sent: 'Sent' } as const;
