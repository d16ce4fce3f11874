/**
 * Calls back once in every interval for each member of a list, spread over it: what goes to sixty recorders at the same moment
 * holds up all else. The first call comes after an interval. In a hidden tab, browsers hold the calls back until the next minute.
 *
 * @param list gives the members as they are at the beginning of each interval
 */
export function keepCallingEach<Member>(
  list: () => readonly Member[],
  callback: (member: Member) => unknown,
  interval: number,
): () => void {
  let timers: number[] = [];
  const round = window.setInterval(() => {
    const members = list();
    timers = members.map((member, index) =>
      window.setTimeout(() => callback(member), (index * interval) / members.length),
    );
  }, interval);
  return () => {
    clearInterval(round);
    for (const timer of timers) clearTimeout(timer);
  };
}
