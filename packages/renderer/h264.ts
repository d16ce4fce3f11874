/** Decoding live H.264 that somebody else has received, without React. Apart from the other parts, since few need it. */
export { decodeH264, type FrameReceiver, type H264Task } from './engines/h264/decodeH264';
export { NalType, splitUnits, typeOf } from './engines/h264/nalUnits';
