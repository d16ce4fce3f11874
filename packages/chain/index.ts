export { joinStates, type LinkState } from './LinkState';
export { Listing } from './Listing';
export { hear, hurry, hurryAfterSilence, Repetition } from './Repetition';
