type Kind<Part> = new () => Part;

/** The element of a page's markup that its script needs, of the kind that it needs. A page without it can't be shown. */
export function partOf(container: HTMLElement, selector: string): HTMLElement;
export function partOf<Part extends HTMLElement>(
  container: HTMLElement,
  selector: string,
  kind: Kind<Part>,
): Part;
export function partOf(container: HTMLElement, selector: string, kind: Kind<HTMLElement> = HTMLElement) {
  const part = container.querySelector(selector);
  if (!(part instanceof kind)) throw new Error(`The page lacks its ${selector}.`);
  return part;
}
