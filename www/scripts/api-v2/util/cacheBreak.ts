let last = { time: 0, count: 0 };

/** Digits that make an address differ from every earlier one, also from one of the same millisecond. */
export function createCacheBreak(): string {
  const time = Date.now();
  last = { time, count: time === last.time ? last.count + 1 : 0 };
  return `${time}${last.count}`;
}
