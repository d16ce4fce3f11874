export { joinStates, type LinkState } from './LinkState';
export { ANSWER_DISTANCE, ENOUGH_ANSWERS, Listing } from './Listing';
export { hurry, Repetition } from './Repetition';
export { renewWhileShown, type ShownList } from './renewWhileShown';
export { steadyNow } from './steadyNow';
