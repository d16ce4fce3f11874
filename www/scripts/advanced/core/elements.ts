/** An element of the page, or its id. */
export type Place = HTMLElement | string;

/**
 * The element that a widget was given. Where the page has none of that id, it is one outside of the page, on which
 * everything can be done and nothing shows.
 */
export function elementOf(place: Place): HTMLElement {
  if (typeof place !== 'string') return place;
  return document.getElementById(place) ?? document.createElement('div');
}

export const clearTextSelection = (): void => getSelection()?.removeAllRanges();

/** How most widgets are told their place on the page. */
export type NodeConfig = { node: Place };
export type ContainerConfig = { container: Place };
