/** Closes what a test that has failed leaves open, and whatever waits behind it: those after it could press nothing. */
export async function closeDialogs(): Promise<void> {
  for (;;) {
    const dialog = document.querySelector<HTMLDialogElement>('dialog[open]');
    if (!dialog) return;
    const isClosed = new Promise((resolve) => dialog.addEventListener('close', resolve, { once: true }));
    dialog.close();
    await isClosed;
  }
}
