import type * as KZWEB2 from '../../../api-v2';

/** A browser sends a web service six requests at a time, and pictures need some of them. */
const AT_ONCE = 3;

/** Milliseconds after which a recorder that doesn't answer holds up nobody any longer. */
const PATIENCE = 3000;

/** For each web service, the recorders that are on their way to their cameras, and those who wait for that, as they came. */
const lines = new WeakMap<KZWEB2.Service, (() => void)[]>();

/**
 * Begins with a recorder as soon as few others of its web service are on their way to their cameras. So the first ones have
 * theirs soon, however many recorders there are. The returned function ends what `begin` has begun.
 *
 * @param begin gets the function to be called once the cameras are there, or won't come
 */
export function beginInTurn(
  { service }: KZWEB2.Server,
  begin: (leave: () => void) => () => void,
): () => void {
  const line = lines.get(service) ?? [];
  lines.set(service, line);
  let patience: number | undefined;
  let end: (() => void) | undefined;

  const leave = () => {
    clearTimeout(patience);
    const place = line.indexOf(take);
    if (place === -1) return;
    line.splice(place, 1);
    if (place < AT_ONCE) line[AT_ONCE - 1]?.();
  };
  const take = () => {
    patience = window.setTimeout(leave, PATIENCE);
    end = begin(leave);
  };
  line.push(take);
  if (line.length <= AT_ONCE) take();
  return () => {
    leave();
    end?.();
  };
}
