import type { Act } from '../acts/Act';
import type { View } from '../space/Lens';
import type { Light } from '../space/light';
import type { Face } from '../space/solids';
import type { Thing } from '../space/things';

export type Scenery = {
  /** Behind everything else, as seen over the edge of a roof. */
  readonly skyline?: readonly Thing[];
  /** Ground, walls and what is painted on them, in the order in which they cover each other. */
  readonly surfaces: readonly Face[];
  /** What stands there, in any order. */
  readonly things: readonly Thing[];
};

export type Scene = {
  readonly view: View;
  light(clock: Date): Light;
  /** What never moves. */
  build(): Scenery;
  /** What moves but is always there: a door or a barrier, 0 closed and 1 open; a machine, 0 to 1 for a run. */
  fixture?(state: number): Thing[];
  /** What happens now and then. */
  readonly acts: readonly Act[];
  /** How likely something happens in a minute of a working day, 0 to 1. */
  readonly bustle?: number;
};
