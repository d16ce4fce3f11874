import { ptzTypes } from '../../api-v2/head/mediaTypes';
import type { Camera } from '../../api-v2/video/Camera';

/** Whether a camera is a digital-PTZ view of another one. */
export const isView = ({ ptzType }: Camera): boolean => ptzType === ptzTypes.digital;
