import { Logger } from './Logger';
import { LogLevel } from './LogLevel';

/** The logger of an application: makes the named ones and holds what they share. */
export class RootLogger extends Logger {
  #level: LogLevel = LogLevel.INFO;

  constructor() {
    super('', () => {});
  }

  getLogger(name: string): Logger {
    return new Logger(name, () => {});
  }

  getLevel(): LogLevel {
    return this.#level;
  }

  setLevel(level: LogLevel): void {
    this.#level = level;
  }
}
