const SECOND = 1000;

/**
 * Calls back at each whole second from now, until the returned function is called. A late call doesn't move the next
 * one. After a stall of a second or more the count begins anew: what was missed is not made up for.
 */
export function everySecond(callback: () => void): () => void {
  let due = performance.now() + SECOND;
  let timer: number;
  const wait = () => {
    timer = window.setTimeout(run, due - performance.now());
  };
  const run = () => {
    const now = performance.now();
    due = now - due < SECOND ? due + SECOND : now + SECOND;
    wait();
    callback();
  };
  wait();
  return () => clearTimeout(timer);
}
