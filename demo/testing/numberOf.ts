import { readFrameNumber } from '../frameNumbers';
import { pixelsOf } from './pixelsOf';

/** The number that a JPEG of a numbered camera carries. */
export const numberOf = async (jpeg: Buffer): Promise<number> => readFrameNumber(await pixelsOf(jpeg));
