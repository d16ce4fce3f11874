/** An element, since only there every browser asks those first that capture. */
const told = document.createElement('div');
const passedOn = new Set<string>();

/**
 * Listens to what the phone tells the page, such as "backbutton" or "pause". Some shells put a `document.addEventListener` of their own in
 * place for that, which knows no options. So one plain listener passes it all on, and here a listener can come first, keep an event
 * from the others, and end.
 */
export function listenToPhone(
  type: string,
  listener: (event: Event) => void,
  options: AddEventListenerOptions,
): void {
  told.addEventListener(type, listener, options);
  if (passedOn.has(type)) return;
  passedOn.add(type);
  document.addEventListener(type, () => void told.dispatchEvent(new Event(type)));
}
