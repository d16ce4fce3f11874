import type { Answer } from './steering';

/** What paths have been told to do instead of answering at once and by themselves. `Steering` explains the orders. */
export class SteeredPaths {
  readonly #answers = new Map<string, Answer[]>();
  readonly #delays = new Map<string, number>();
  readonly #held = new Map<string, { method?: string; waiting: (() => void)[] }>();

  answer(path: string, answers: Answer[]): void {
    this.#answers.set(path, answers);
  }

  delay(path: string, milliseconds: number): void {
    this.#delays.set(path, milliseconds);
  }

  hold(path: string, method?: string): void {
    this.#held.set(path, { method, waiting: [] });
  }

  release(path: string): void {
    const held = this.#held.get(path)?.waiting ?? [];
    this.#held.delete(path);
    this.#answers.delete(path);
    this.#delays.delete(path);
    for (const proceed of held) proceed();
  }

  async wait(path: string, method: string): Promise<void> {
    const held = steered(this.#held, path);
    if (held && (held.method ?? method) === method)
      await new Promise<void>((proceed) => held.waiting.push(proceed));
    const delay = steered(this.#delays, path);
    if (delay) await new Promise((proceed) => setTimeout(proceed, delay));
  }

  nextAnswer(path: string): Answer | undefined {
    const answers = steered(this.#answers, path);
    return answers && answers.length > 1 ? answers.shift() : answers?.[0];
  }
}

const steered = <Value>(values: ReadonlyMap<string, Value>, path: string): Value | undefined =>
  values.get(path) ?? values.get('*');
