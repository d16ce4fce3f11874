import { copyDevices } from './ipDevices';
import type { Recorder } from './site/records';
import type { Visitor } from './visitors';

/** Milliseconds until a recorder has stored a change. */
const STORING = 1000;

/** What recorders held before each change that they are still storing, oldest first. */
const unstored = new WeakMap<Recorder, { before: Recorder; storedAt: number }[]>();

/** Lets a client change a recorder, which lists itself as before until that is stored. */
export function change<Result>(recorder: Recorder, work: () => Result): Result {
  const before = copyOf(recorder);
  const result = work();
  const { storingTime = STORING } = recorder;
  recorder.lastChange = new Date();
  unstored.set(recorder, [...pendingOn(recorder), { before, storedAt: Date.now() + storingTime }]);
  return result;
}

/** What a recorder lists of itself. Log-ins, refusals and video go by what it really holds. */
export const asStored = (recorder: Recorder): Recorder => pendingOn(recorder)[0]?.before ?? recorder;

/** For whom a list is made. */
export const readerOf = (visitor: Visitor): Visitor => ({ ...visitor, recorder: asStored(visitor.recorder) });

const pendingOn = (recorder: Recorder) =>
  unstored.get(recorder)?.filter(({ storedAt }) => storedAt > Date.now()) ?? [];

function copyOf(recorder: Recorder): Recorder {
  const copy = {
    ...recorder,
    system: { ...recorder.system },
    userGroups: structuredClone(recorder.userGroups),
    users: structuredClone(recorder.users),
    cameras: recorder.cameras.map((camera) => ({ ...camera })),
  };
  copyDevices(recorder, copy);
  return copy;
}
