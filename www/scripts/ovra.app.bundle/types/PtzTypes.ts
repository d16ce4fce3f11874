import * as KZWEB2 from '../../api-v2';

/** How a camera is steered. The values are those of the web service, with which they are compared. */
export const ptzTypes = KZWEB2.ptzTypes;

/** What a digital-PTZ view shows of its camera. */
export const digitalPtzTypes = { none: 'none', ...KZWEB2.digitalPtzTypes } as const;
