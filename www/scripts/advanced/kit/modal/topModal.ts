/** The dialog that holds up all the rest of the page, where one is open: only what lies in it can be used. */
export const topModal = (): HTMLDialogElement | undefined =>
  // Each key asks for it: a selector would have the browser look through all elements of the page.
  [...document.getElementsByTagName('dialog')].filter((dialog) => dialog.matches(':modal')).at(-1);
