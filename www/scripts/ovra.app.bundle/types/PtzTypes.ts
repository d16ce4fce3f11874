import * as KZWEB2 from '../../api-v2';

/** How a camera is steered. The values are those of the web service, with which they are compared. */
export const ptzTypes = KZWEB2.ptzTypes;

/** What a digital-PTZ view shows of its camera. */
export const digitalPtzTypes = { none: 'none', ...KZWEB2.digitalPtzTypes } as const;

/** The directions in which a camera is steered by hand. Each picture of the pad is named by its value. */
export const PTZControlDirections = {
  /** Released. */
  none: 'none',
  upLeft: 'ul',
  up: 'u',
  upRight: 'ur',
  left: 'l',
  zoomIn: 'i',
  zoomOut: 'o',
  right: 'r',
  downLeft: 'dl',
  down: 'd',
  downRight: 'dr',
} as const;

export type PTZControlDirection = (typeof PTZControlDirections)[keyof typeof PTZControlDirections];
