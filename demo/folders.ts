/** Folders as clients get them: numbered, with the folders inside them. */
export type Folder = { id: string; name: string; folders: Folder[] };

/** Makes one tree of folders out of the ways to the things in them. The root has the id "0" and no name. */
export class FolderTree {
  readonly root: Folder = { id: '0', name: '', folders: [] };
  #count = 0;

  constructor(ways: Iterable<readonly string[]>) {
    for (const way of ways) this.#open(way);
  }

  idOf(way: readonly string[]): string {
    return this.#open(way).id;
  }

  #open(way: readonly string[]): Folder {
    let folder = this.root;
    for (const name of way) {
      let next = folder.folders.find((inner) => inner.name === name);
      if (!next) {
        this.#count += 1;
        next = { id: `${this.#count}`, name, folders: [] };
        folder.folders.push(next);
      }
      folder = next;
    }
    return folder;
  }
}
