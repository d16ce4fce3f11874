/** How many log-ins the page keeps in its encrypted database. That takes it a moment longer than a log-in. */
export const COUNT_KEPT = `(async () => {
  const known = await indexedDB.databases();
  if (!known.some(({ name }) => name === 'systemTokens')) return 0; // asking for it would create it
  const read = (request) => new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = reject;
  });
  const database = await read(indexedDB.open('systemTokens'));
  const count = await read(database.transaction('secrets').objectStore('secrets').count());
  database.close();
  return count;
})()`;

/** All that the page has stored in the open, as one text: local storage, and every database but the encrypted one. */
export const STORED = `(async () => {
  const read = (request) => new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = reject;
  });
  const texts = [JSON.stringify(localStorage), location.href];
  for (const { name } of await indexedDB.databases()) {
    if (name === 'systemTokens') continue;
    const database = await read(indexedDB.open(name));
    for (const store of database.objectStoreNames) {
      texts.push(JSON.stringify(await read(database.transaction(store).objectStore(store).getAll())));
    }
    database.close();
  }
  return texts.join('\\n');
})()`;
