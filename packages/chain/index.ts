export { joinStates, type LinkState } from './LinkState';
export { DISTANCE, ENOUGH, Listing } from './Listing';
export { hurry, Repetition } from './Repetition';
export { renewWhileShown, type ShownList } from './renewWhileShown';
export { steadyNow } from './steadyNow';
