/** An element of the page, its id, or a selector that begins with "#" or ".". A list stands for its first element. */
export type Place = HTMLElement | ArrayLike<HTMLElement> | string;

/**
 * The element that a widget was given. Where the page has no such element, or none was given, it is one outside of the page, on
 * which everything can be done and nothing shows.
 */
export function elementOf(place: Place = ''): HTMLElement {
  const found = typeof place === 'string' ? find(place) : place instanceof Element ? place : place[0];
  return found ?? document.createElement('div');
}

const find = (place: string): HTMLElement | null =>
  /^[#.]/.test(place) ? document.querySelector<HTMLElement>(place) : document.getElementById(place);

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

export const clearTextSelection = (): void => getSelection()?.removeAllRanges();

/** How most widgets are told their place on the page. */
export type NodeConfig = { node?: Place };
export type ContainerConfig = { container?: Place };
