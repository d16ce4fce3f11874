/** Acts on every item, also after one has failed, so that one fault does not spread. It is thrown at the end. */
export function forEvery<Item>(items: Iterable<Item>, act: (item: Item) => void): void {
  const failures: unknown[] = [];
  for (const item of items) {
    try {
      act(item);
    } catch (failure) {
      failures.push(failure);
    }
  }
  if (failures.length > 1) throw new AggregateError(failures, failures.join('\n'));
  if (failures.length === 1) throw failures[0];
}
