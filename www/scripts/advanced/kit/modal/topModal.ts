/** The dialog that holds up all the rest of the page, where one is open: only what lies in it can be used. */
export const topModal = (): HTMLDialogElement | undefined =>
  [...document.querySelectorAll<HTMLDialogElement>('dialog:modal')].at(-1);
