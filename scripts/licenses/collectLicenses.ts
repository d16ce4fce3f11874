import { readdir, readFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';

/** Library names, and where the licence text of each lies, from the web root. */
export type Manifest = Readonly<Record<string, string>>;

/** An entry of the list that the application shows. */
export type Entry = { path: string; libs: string[] };

export type Licenses = {
  /** Sorted by name. Libraries with the same text share an entry. */
  entries: readonly Entry[];
  /** By their paths from the web root. */
  texts: ReadonlyMap<string, string>;
};

/**
 * Puts together what the application must show of the libraries that it ships. It fails where a library has no text.
 *
 * @param folders those of the libraries' packages
 * @param manifests what our own packages say of the libraries that they use
 */
export async function collectLicenses(
  folders: Iterable<string>,
  manifests: readonly Manifest[],
): Promise<Licenses> {
  const libraries = await Promise.all([...folders].map(readLibrary));
  libraries.sort((one, other) => (one.name < other.name ? -1 : 1));
  const texts = new Map<string, string>();

  for (const [name, path] of manifests.flatMap((manifest) => Object.entries(manifest))) {
    const library = libraries.find((candidate) => candidate.name === name);
    if (!library) throw new Error(`A manifest names the library ${name}, which isn't bundled.`);
    texts.set(path, library.text);
  }

  const entries = new Map<string, Entry>();
  for (const { name, text } of libraries) {
    const entry = entries.get(text) ?? { path: findPath(name, text, texts), libs: [] };
    if (!entry.libs.includes(name)) entry.libs.push(name); // two versions of one library
    entries.set(text, entry);
    texts.set(entry.path, text);
  }
  return { entries: [...entries.values()], texts };
}

/** A path that no other text has: "@a/b" and "a-b" would have the same one, as would two versions of a library. */
function findPath(name: string, text: string, texts: ReadonlyMap<string, string>): string {
  const file = name.replace('@', '').replaceAll('/', '-');
  for (let count = 1; ; count++) {
    const path = `licenses/${file}${count > 1 ? `-${count}` : ''}-LICENSE.txt`;
    if ((texts.get(path) ?? text) === text) return path;
  }
}

type Person = string | { name: string };
type Description = { name: string; license?: string; author?: Person };

/** Reads a library's name, and its licence with the notices that belong to it. */
async function readLibrary(folder: string): Promise<{ name: string; text: string }> {
  const description: Description = JSON.parse(await readFile(join(folder, 'package.json'), 'utf8'));
  const files = (await readdir(folder))
    .filter((file) => !/\.([cm]?[jt]sx?|json|map|html)$/i.test(file))
    .sort();
  const isNotice = (file: string) => /notice|third.?party/i.test(file);
  const licenses = files.filter((file) => /licen[cs]e|copying/i.test(file) && !isNotice(file));
  const read = (file: string) => readFile(join(folder, file), 'utf8');
  const texts = [
    ...(licenses.length > 0 ? await Promise.all(licenses.map(read)) : [await fillInLicense(description)]),
    ...(await Promise.all(files.filter(isNotice).map(read))),
  ];
  const text = texts.map((part) => part.replaceAll('\r\n', '\n').trim()).join('\n\n');
  return { name: description.name, text: `${text}\n` };
}

/** Many a package names the MIT licence and leaves its text out. */
async function fillInLicense({ name, license, author }: Description): Promise<string> {
  if (license !== 'MIT') throw new Error(`The library ${name} is bundled, but has no licence text.`);
  const holder = typeof author === 'object' ? author.name : author;
  const text = await readFile(resolve('scripts/licenses/base-MIT-LICENSE.txt'), 'utf8');
  return text.replace('{author}', () => holder || `the authors of ${name}`);
}
