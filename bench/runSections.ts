import { describeFigure, type Figure, isKept } from './Figure';

type Measured = Figure | readonly Figure[];

/** Prints figures as soon as they are measured. */
export type Tell = (measured: Measured | Promise<Measured>) => Promise<void>;

/** Measures one part of what the application promises, in pages that are served at the address. */
export type Section = (tell: Tell, pages: string) => Promise<unknown>;

/**
 * Runs one section after the other, also after one that has failed or doesn't exist.
 *
 * @returns what went wrong, a line for each broken promise and each section that could not be measured
 */
export async function runSections(
  sections: Readonly<Record<string, Section>>,
  names: readonly string[],
  pages: string,
  print: (line: string) => void,
): Promise<readonly string[]> {
  const failures: string[] = [];
  const tell: Tell = async (measured) => {
    for (const figure of [await measured].flat()) {
      const line = describeFigure(figure);
      print(line);
      if (!isKept(figure)) failures.push(line);
    }
  };
  for (const name of names) {
    const measure = Object.hasOwn(sections, name) ? sections[name] : undefined;
    if (!measure) {
      failures.push(`There is no "${name}"; choose from ${Object.keys(sections).join(', ')}.`);
      continue;
    }
    print(`Measuring ${name} ...`);
    try {
      await measure(tell, pages);
    } catch (error) {
      const line = `FAILED  ${name}: ${error instanceof Error ? error.stack : error}`;
      print(line);
      failures.push(line);
    }
  }
  return failures;
}
