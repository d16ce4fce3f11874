import { runOutOfTime } from '@brinmoor/chain/runOutOfTime';
import { steadyNow } from '@brinmoor/chain/steadyNow';
import { ResponseStatus } from '../ResponseStatus';
import { isRefusal } from '../request/answers';
import type { Server } from '../Server';
import { groupBy } from '../util/groupBy';
import { LONGEST_QUERY } from './itemQuery';
import type { SendPart } from './status';
import { Status } from './statusRecords';

/** Milliseconds for which an item is left out that its recorder has refused: it may know it again. */
const REFUSAL_TIME = 60_000;

/** Milliseconds for which what has been told waits at least for the rest. */
const PATIENCE = 3000;

/** Items that are asked for together, each as the address names it: "camera=7". */
type Part = readonly string[];

type Answer = readonly [ResponseStatus, Status?];

/** When each item was refused last. Another log-in may be allowed more. */
const refusals = new WeakMap<Server, { sessionId: string; times: Map<string, number> }>();

function getRefusals(server: Server): Map<string, number> {
  const { sessionId } = server;
  const held = refusals.get(server);
  if (held?.sessionId === sessionId) return held.times;
  const times = new Map<string, number>();
  refusals.set(server, { sessionId, times });
  return times;
}

/**
 * Asks for the status of more items than one address can hold, or of some that their recorder refuses, as it does with a camera that
 * was just deleted: then it tells nothing of the others, either. So the refused ones are looked for, and left out for a while.
 *
 * All that is told comes as one answer, since lists and maps are drawn with each. Only when the recorder says nothing more for twice the
 * time that all has taken so far, the rest is given up, so that one lost connection doesn't hide how everything else is. The next question
 * has it again.
 */
export async function askInParts(server: Server, items: Part, send: SendPart): Promise<Answer> {
  const times = getRefusals(server);
  const begin = steadyNow();
  const late = new AbortController();
  let stopClock = () => {};
  const known: Status[] = [];
  const refused: string[] = [];
  let failure: ResponseStatus | undefined;

  const askWhetherRefused = async (part: Part): Promise<boolean> => {
    const [status, answer] = await new Promise<Answer>((resolve) =>
      send(part, (...told) => resolve(told), late.signal),
    );
    if (answer) {
      known.push(answer);
      for (const name of part) times.delete(name);
    } else failure ??= status;
    const isRefused = isRefusal(status);
    if (known.length > 0 && (answer || isRefused)) {
      stopClock();
      stopClock = runOutOfTime(Math.max(2 * (steadyNow() - begin), PATIENCE), () => late.abort());
    }
    return isRefused;
  };

  const askFor = async (part: Part, isChoosy = false): Promise<void> => {
    if (await askWhetherRefused(part)) await findRefused(part, isChoosy);
  };

  /** @param isChoosy whether the recorder has answered for others of the kind, so that it does refuse single items */
  const findRefused = async (part: Part, isChoosy: boolean): Promise<void> => {
    const alike = [...groupBy(part, (name) => name.split('=')[0] ?? '').values()];
    if (part.length === 1) refused.push(...part);
    else if (alike.length > 1) await Promise.all(alike.map((each) => askFor(each)));
    else if (isChoosy || (await hasAny(part)))
      await Promise.all(halve(part).map((each) => askFor(each, true)));
    else refused.push(...part);
  };

  /** Where a few are refused one by one, the user may have no right to any, or the session has ended. */
  const hasAny = async (part: Part): Promise<boolean> => {
    const places = [0, part.length >> 1, part.length - 1];
    const samples = part.filter((_name, index) => places.includes(index));
    const areRefused = await Promise.all(samples.map((name) => askWhetherRefused([name])));
    return !areRefused.every(Boolean);
  };

  const isDue = (name: string) => begin - (times.get(name) ?? Number.NEGATIVE_INFINITY) >= REFUSAL_TIME;
  const due = items.filter(isDue);
  // What was refused before would have the others refused again.
  const parts = [true, false].flatMap((wasRefused) =>
    divide(due.filter((name) => times.has(name) === wasRefused)),
  );
  await Promise.all(parts.map((part) => askFor(part)));
  stopClock();
  if (known.length === 0 && failure) return [failure];
  for (const name of refused) times.set(name, begin);
  return [new ResponseStatus(true), join(server, known)];
}

const halve = (part: Part): Part[] => {
  const half = Math.ceil(part.length / 2);
  return [part.slice(0, half), part.slice(half)];
};

/** Makes parts that an address can hold. */
function divide(names: Part): Part[] {
  const parts: string[][] = [];
  let room = 0;
  for (const name of names) {
    room -= name.length + 1;
    if (room < 0) {
      parts.push([]);
      room = LONGEST_QUERY - name.length - 1;
    }
    parts.at(-1)?.push(name);
  }
  return parts;
}

const join = (server: Server, known: readonly Status[]): Status =>
  new Status(
    server,
    known.flatMap(({ cameras }) => cameras),
    known.flatMap(({ triggers }) => triggers),
    known.flatMap(({ maps }) => maps),
  );
