export { joinStates, type LinkState } from './LinkState';
export { ANSWER_DISTANCE, ENOUGH_ANSWERS, Listing, START_TIME } from './Listing';
export { hurry, Repetition } from './Repetition';
export { steadyNow } from './steadyNow';
