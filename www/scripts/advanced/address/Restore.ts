import type { SystemRecord } from '../core/records';
import type { Mode } from '../core/types';
import type { Screen } from './Screen';

/** Brings back a screen as far as the systems that it names are there, and goes on as they come. */
export interface Restore {
  /** The panels belong to somebody else in any other mode. */
  readonly mode: Mode;
  /**
   * The systems of what is still to come. One is missing where the web service has yet to list it, or doesn't have it any more:
   * nobody can tell.
   */
  readonly awaited: readonly (SystemRecord | undefined)[];
  /** Whether something is missing that the user has been promised. */
  readonly isWaiting: boolean;
  /** Whether the user may see it, also where they aren't let into its mode. */
  readonly isGranted?: boolean;
  start(): void;
  /** Does what has become possible, perhaps with one system alone. */
  review?(changed?: SystemRecord): void;
  /** Puts what still waits into what is on the screen, so that a reload doesn't lose it. */
  complete?(shown: Screen): Screen;
  /** Gives up what still waits. */
  end(): void;
}
