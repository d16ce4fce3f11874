import { serviceLoggingLevels } from '../../www/scripts/api-v2/head/serviceConfigTypes';
import { toUtcText } from '../dates';

/** Clients that steer a camera for days must not fill the memory. */
const KEPT_LINES = 5_000;

const LEVEL_AT_START = serviceLoggingLevels.INFO;

type Level = keyof typeof serviceLoggingLevels;

/** What a web service tells about itself. It names no password, token or session. */
export class ServiceLog {
  /** One of `serviceLoggingLevels`: whatever weighs less isn't written. */
  level: number = LEVEL_AT_START;
  #lines: string[] = [];

  note(level: Level, text: string): void {
    if (serviceLoggingLevels[level] < this.level) return;
    this.#lines.push(`${toUtcText(Date.now())} ${level} ${text}`);
    if (this.#lines.length > 2 * KEPT_LINES) this.#lines = this.#lines.slice(-KEPT_LINES);
  }

  restoreDefaults(): void {
    this.level = LEVEL_AT_START;
  }

  /** The last so many lines, or all of them. */
  read(count = KEPT_LINES): string {
    return this.#lines
      .slice(Math.max(0, this.#lines.length - count))
      .map((line) => `${line}\n`)
      .join('');
  }
}
