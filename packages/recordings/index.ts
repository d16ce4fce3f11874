export { Clock, type ClockFields, deviceClock } from './Clock';
export { countWhile } from './countWhile';
export { Moment } from './Moment';
export { joinSpans, type Spanning, Stretches } from './Stretches';
export { isTwofold, lastLike } from './twofoldHour';
