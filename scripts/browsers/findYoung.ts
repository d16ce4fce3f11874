import { readFileSync } from 'node:fs';
import { isIdentifier, isInterfaceDeclaration, isVariableDeclaration } from 'typescript/ast/is';
import { API, type Project, type Symbol as TypeSymbol } from 'typescript/sync';
import { type Feature, readFeatures } from './features';

/** Something that a file uses, and the targets that lack it. */
export type Young = { file: string; line: number; feature: string; lacking: readonly string[] };

/** Names in a text, but not those that are asked for, as in `navigator.userActivation?.isActive`. */
const NAMES = /(?<![\w$'-])[A-Za-z]\w*(?![\w$'-]|\s*\?[.?])/g;

const features = readFeatures();

const meaningsOf = (name: string, owner: string): readonly Feature[] =>
  features.get(name)?.filter((feature) => feature.owner === owner) ?? [];

/** The targets that lack all of these. */
const lackingIn = (meanings: readonly Feature[]): readonly string[] =>
  meanings.every(({ lacking }) => lacking.length > 0) ? (meanings[0]?.lacking ?? []) : [];

const mayBeYoung = (name: string) => features.get(name)?.some(({ lacking }) => lacking.length > 0) ?? false;

/**
 * The class that declares what a symbol stands for, with an empty name for a global. Nothing for what is not the browser's
 * own.
 */
function findOwner(symbol: TypeSymbol | undefined): string | undefined {
  const handle = symbol?.declarations.find(({ path }) => /\/lib\.[\w.]+\.d\.ts$/i.test(path));
  const declaration = handle?.resolve();
  if (!declaration) return undefined;
  for (let node = declaration.parent; node; node = node.parent) {
    if ((isInterfaceDeclaration(node) || isVariableDeclaration(node)) && isIdentifier(node.name)) {
      return node.name.text.replace(/^Readonly|Constructor$/g, '');
    }
  }
  return '';
}

function findTargetsWithout(name: string, owner: string): readonly string[] {
  const classes = meaningsOf(owner, '');
  if (classes.length === 0) return lackingIn(features.get(name) ?? []); // a global, or a part that several classes share
  // Whoever has one of a young class has asked for the class before.
  return lackingIn(classes).length > 0 ? [] : lackingIn(meaningsOf(name, owner));
}

function findInFile({ checker }: Project, file: string): Young[] {
  const text = readFileSync(file, 'utf8');
  const places = Array.from(text.matchAll(NAMES)).filter(([name]) => mayBeYoung(name));
  const positions = places.map(({ index }) => index);
  return checker.getSymbolAtPosition(file, positions).flatMap((symbol, place) => {
    const owner = findOwner(symbol);
    const [name] = places[place] ?? [''];
    const lacking = owner === undefined ? [] : findTargetsWithout(name, owner);
    if (lacking.length === 0) return [];
    const line = text.slice(0, positions[place]).split('\n').length;
    return { file, line, feature: owner ? `${owner}.${name}` : name, lacking };
  });
}

/** Finds every function, property, class and global that a target lacks, in the wanted files of these projects. */
export function findYoung(configurations: readonly string[], isWanted: (file: string) => boolean): Young[] {
  const compiler = new API();
  try {
    const seen = new Set<string>();
    return compiler
      .createSnapshot({ openProjects: configurations })
      .getProjects()
      .flatMap((project) => {
        const files = project.program
          .getSourceFileNames()
          .filter((file) => !seen.has(file) && isWanted(file));
        for (const file of files) seen.add(file);
        return files.flatMap((file) => findInFile(project, file));
      });
  } finally {
    compiler.close();
  }
}
