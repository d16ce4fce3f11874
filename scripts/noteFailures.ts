import { writeFileSync } from 'node:fs';
import { relative } from 'node:path';
import { escapeRegExp } from 'es-toolkit';
import type {
  Reporter,
  SerializedError,
  TestCase,
  TestModule,
  TestSpecification,
  TestSuite,
  Vitest,
} from 'vitest/node';

/** What has failed in a file: what a reader knows it by, and what Vitest needs to run it alone. */
export type Failure = { title: string; args: string[] };

export type Outcome = {
  failures: Failure[];
  /** The files that didn't get through, since their browser didn't start or was gone. */
  left: string[];
};

/** Milliseconds. No test takes so long: a browser has frozen, which nobody else would end. */
const LONGEST_SILENCE = 11 * 60_000;

/** Writes the outcome of a run into the file that `OUTCOME` names, unless there is an error that it doesn't explain. */
export default class NoteFailures implements Reporter {
  #vitest: Vitest | undefined;
  #planned: readonly TestSpecification[] = [];
  #silence: NodeJS.Timeout | undefined;

  onInit(vitest: Vitest): void {
    this.#vitest = vitest;
  }

  onTestRunStart(specifications: readonly TestSpecification[]): void {
    this.#planned = specifications;
    this.onTestCaseResult();
  }

  onTestCaseResult(): void {
    clearTimeout(this.#silence);
    this.#silence = setTimeout(() => {
      console.error('A browser has frozen.');
      void this.#vitest?.exit(true); // which ends the run, and all browsers
    }, LONGEST_SILENCE);
  }

  onTestRunEnd(modules: readonly TestModule[], errors: readonly SerializedError[]): void {
    clearTimeout(this.#silence);
    const outcome: Outcome = { failures: [], left: [] };
    for (const { moduleId, project } of this.#planned) {
      const module = modules.find((run) => run.moduleId === moduleId && run.project === project);
      const file = relative(process.cwd(), moduleId);
      const hasError = errors.some((error) => isAbout(error, moduleId));
      if (hasError || (module && hasFailedOutsideTests(module))) {
        outcome.failures.push({ title: file, args: [file] });
      } else if (!module || isLeft(module)) outcome.left.push(file);
      else {
        // All of a file together: the first may have taken along those after it.
        const failed = [...module.children.allTests('failed')];
        if (failed.length === 0) continue;
        const names = failed.map((test) => escapeRegExp(nameOf(test))).join('|');
        outcome.failures.push({
          title: `${file}: ${failed.map(({ fullName }) => fullName).join('; ')}`,
          args: [file, '--testNamePattern', `^\\s*(?:${names})$`],
        });
      }
    }
    const isAboutNone = (error: SerializedError) =>
      !this.#planned.some(({ moduleId }) => isAbout(error, moduleId));
    const isExplained = outcome.left.length > 0 || !errors.some(isAboutNone);
    if (process.env.OUTCOME && isExplained) writeFileSync(process.env.OUTCOME, JSON.stringify(outcome));
  }
}

/** That of a browser that was gone names the file in its message alone. */
const isAbout = ({ message, VITEST_TEST_PATH }: SerializedError, file: string): boolean =>
  VITEST_TEST_PATH === file || message.includes(file);

/** The error of a browser that was gone names one file, and leaves all others as they were. */
const isLeft = (module: TestModule): boolean => ['queued', 'pending'].includes(module.state());

const hasFailedOutsideTests = (module: TestModule): boolean =>
  [module, ...module.children.allSuites()].some((suite) => suite.errors().length > 0);

/** As a pattern of names is compared with it. */
const nameOf = ({ parent, name }: TestCase | TestSuite): string =>
  parent.type === 'module' ? name : `${nameOf(parent)} ${name}`;
