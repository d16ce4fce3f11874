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
