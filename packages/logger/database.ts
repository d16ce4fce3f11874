/*
 * A database of the browser, by promises. It lies here since every other package may use the logger's.
 */

/** @param create makes its stores when it is opened for the first time */
export function openDatabase(name: string, create: (database: IDBDatabase) => void): Promise<IDBDatabase> {
  const request = indexedDB.open(name, 1);
  request.addEventListener('upgradeneeded', () => create(request.result));
  return answerTo(request);
}

export const answerTo = <Answer>(request: IDBRequest<Answer>): Promise<Answer> =>
  new Promise((resolve, reject) => {
    request.addEventListener('success', () => resolve(request.result));
    request.addEventListener('error', () => reject(request.error));
  });

/** Changes a store in a transaction of its own, and resolves once that is done. */
export async function change<Answer>(
  database: IDBDatabase,
  name: string,
  work: (store: IDBObjectStore) => Promise<Answer>,
): Promise<Answer> {
  const transaction = database.transaction(name, 'readwrite');
  const done = new Promise((resolve, reject) => {
    transaction.addEventListener('complete', resolve);
    transaction.addEventListener('abort', () => reject(transaction.error));
  });
  const [answer] = await Promise.all([work(transaction.objectStore(name)), done]);
  return answer;
}
