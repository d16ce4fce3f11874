export { joinStates, type LinkState } from './LinkState';
export { Listing } from './Listing';
export { hurry, isSilent, noteAnswer, Repetition } from './Repetition';
export { renewWhileShown, type ShownList } from './renewWhileShown';
export { untilReleased } from './untilReleased';
