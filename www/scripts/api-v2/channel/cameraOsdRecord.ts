import { idOf, needed, recordOf } from '../request/reading';
import { formatOsdInfo } from '../util/osdInfo';

/** The on-screen text of one camera among all, as subscribers get it. */
export const cameraOsdRecord = recordOf({ osdInfo: needed(formatOsdInfo), cameraId: needed(idOf) });
