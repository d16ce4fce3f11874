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

/** How a camera is steered; `digital` marks a view that the web service cuts out of another camera's picture. */
export const ptzTypes = { none: 'none', standard: 'standard', digital: 'digital' } as const;

/** The kinds of digital-PTZ views; `normal` is a movable rectangle. */
export const digitalPtzTypes = {
  normal: 'normal',
  dewarp: 'dewarp',
  panorama: 'panorama',
  dualView: 'dualView',
} as const;
