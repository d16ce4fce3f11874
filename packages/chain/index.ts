export { joinStates, type LinkState } from './LinkState';
export { Listing } from './Listing';
export { hurry, Repetition } from './Repetition';
