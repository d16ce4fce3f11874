import { ptzTypes } from '../../api-v2/head/mediaTypes';
import type { Camera } from '../../api-v2/video/Camera';

/** Whether a camera is a digital-PTZ view of another one, or is to be: `isMade` tells. */
export const isView = ({ digitalPtzType }: Camera): boolean => digitalPtzType !== null;

/** Whether the web service has this digital-PTZ view. Until then, and after it has lost it, the view shows its whole camera. */
export const isMade = ({ ptzType }: Camera): boolean => ptzType === ptzTypes.digital;
