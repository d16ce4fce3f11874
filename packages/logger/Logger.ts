/*
 * Hands each call, with its level and the logger's name, to the function given to the constructor;
 * nothing is filtered or turned into text here.
 */
import { LogLevel } from './LogLevel';

type Record = (level: LogLevel, name: string, values: readonly unknown[]) => void;

/** Writes records under one name. */
export class Logger {
  constructor(
    private readonly name: string,
    private readonly record: Record,
  ) {}

  /**
   * An arrow function keeps its logger when it is passed on alone, as in catch(root.error).
   */
  readonly debug = (...values: readonly unknown[]): void => this.record(LogLevel.DEBUG, this.name, values);
  readonly info = (...values: readonly unknown[]): void => this.record(LogLevel.INFO, this.name, values);
  readonly warn = (...values: readonly unknown[]): void => this.record(LogLevel.WARN, this.name, values);
  readonly error = (...values: readonly unknown[]): void => this.record(LogLevel.ERROR, this.name, values);
}
