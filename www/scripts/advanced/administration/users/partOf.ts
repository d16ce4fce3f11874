/** The element of a page's markup that a script needs, of the kind that it needs. A page without it can't be shown. */
export function partOf<Part extends HTMLElement>(
  container: HTMLElement,
  selector: string,
  kind: new () => Part,
): Part {
  const part = container.querySelector(selector);
  if (!(part instanceof kind)) throw new Error(`The page lacks its ${selector}.`);
  return part;
}
