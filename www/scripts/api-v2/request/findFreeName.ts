let count = 0;

/** A name that nothing in the page has, whoever else has loaded this library there: each copy counts for itself. */
export function findFreeName(beginning: string): string {
  let name: string;
  do {
    count += 1;
    name = beginning + count;
  } while (name in window);
  return name;
}
