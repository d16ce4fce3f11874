export { followWheel, NOTCH, pixelsOf } from './followWheel';
export { type Hand, handOf } from './handOf';
export { isComposing } from './isComposing';
export { isSecondTap } from './isSecondTap';
export { followPress, listPressed } from './presses';
export { swallowClick } from './swallowClick';
export { afterPress, untilReleased } from './untilReleased';
export { wasByHand } from './wasByHand';
