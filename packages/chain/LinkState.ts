/**
 * What is known of a web service makes a chain: it answers, its own log-in, its recorders, the log-in to each of them, what
 * they hold, and what their devices hold. Each link waits only for the one before it, and is in one of these states.
 */
export type LinkState =
  /** What it waits for is missing, or nobody wants it. */
  | 'notAsked'
  | 'asking'
  | 'known'
  /** Listed with less than before, or with nothing. That is a claim, which is asked for again before it counts. */
  | 'doubted'
  /** Known, without something that was there. It may come back, and is looked for now and then. */
  | 'missed'
  /** It is asked for again, for as long as it takes. */
  | 'failed'
  /** A password is wrong, or a right is missing: only the user can change that. */
  | 'refused';

/** What is to be done about it comes first. */
const BY_NEED: readonly LinkState[] = ['failed', 'doubted', 'missed', 'refused', 'asking', 'notAsked'];

/** The state of several links that are asked for together: that of the one that needs it most. */
export const joinStates = (states: readonly LinkState[]): LinkState =>
  BY_NEED.find((state) => states.includes(state)) ?? 'known';
