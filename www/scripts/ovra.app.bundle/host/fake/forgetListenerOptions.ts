/** What the shell tells the document, and not the browser. */
const TOLD_BY_SHELL = ['pause', 'resume', 'backbutton', 'menubutton', 'searchbutton', 'online', 'offline'];

/** Some shells put a `document.addEventListener` of their own in place. For what they tell, it knows no options. */
export function forgetListenerOptions(): void {
  const add = document.addEventListener;
  document.addEventListener = (type: string, listener: EventListener, options?: AddEventListenerOptions) =>
    add.call(document, type, listener, TOLD_BY_SHELL.includes(type) ? undefined : options);
}
