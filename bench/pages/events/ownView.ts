/** Lets a start begin with the documents that `ownView` of the session holds, in place of those that the last run has left. */
const { ownView } = sessionStorage;
if (ownView) {
  for (const [key, document] of Object.entries(JSON.parse(ownView)))
    localStorage.setItem(key, JSON.stringify(document));
  sessionStorage.removeItem('ownView');
}
