/**
 * From now on, nothing that this page writes is kept, whoever tries. Much of the application writes when the page is
 * hidden or left, and each of these would leave a trace of what was to be forgotten.
 */
export function endWriting(): void {
  const refuse = () => {
    throw new DOMException('All data is being reset.', 'InvalidStateError');
  };
  Storage.prototype.setItem = refuse;
  Object.assign(IDBObjectStore.prototype, { add: refuse, put: refuse });
}
