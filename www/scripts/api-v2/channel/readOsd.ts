/*
 * Formats the on-screen text of a reply and passes the camera's id on unchanged.
 */
import type { ItemId } from '../ItemId';
import { formatOsdInfo, type OsdRecord } from '../util/osdInfo';

export type OsdReply = { cameraId: ItemId; osdInfo: Partial<OsdRecord> };

export const readOsd = ({ osdInfo, cameraId }: OsdReply) => ({ osdInfo: formatOsdInfo(osdInfo), cameraId });
