import * as KZWEB2 from '../../api-v2';

type Source = KZWEB2.Service | KZWEB2.Server;

/** How often each web service and each recorder has been taken out of use. */
const endings = new WeakMap<Source, number>();

/** Marks all that is under way for a web service and its recorders, or for one recorder, as outdated. */
export function outdateCalls(source: Source): void {
  endings.set(source, (endings.get(source) ?? 0) + 1);
}

/**
 * Gives a question for the time when the answer comes: whether the call is still wanted. It is not when its source
 * has been taken out of use meanwhile, which every change of the settings begins with: the new password must not go
 * to an address that the old host has named, and a recorder that is switched off must not be listed with cameras.
 */
export function beginCall(source: Source): () => boolean {
  const sources = source instanceof KZWEB2.Server ? [source, source.service] : [source];
  const before = sources.map((each) => endings.get(each));
  return () => sources.every((each, index) => endings.get(each) === before[index]);
}

/** Hands over an answer when it comes, if the call is still wanted by then. */
export function whenAnswered<Answer>(
  source: Source,
  answer: Promise<Answer>,
  take: (answer: Answer) => void,
): void {
  const isWanted = beginCall(source);
  void answer.then((given) => {
    if (isWanted()) take(given);
  });
}
