import { LogLevel } from './LogLevel';

/** One logged call. */
export type LogRecord = {
  /** Milliseconds since 1970. */
  time: number;
  level: LogLevel;
  /** The logger's. */
  name: string;
  values: readonly string[];
};

const LEVEL_NAMES = {
  [LogLevel.DEBUG]: 'DEBUG',
  [LogLevel.INFO]: 'INFO',
  [LogLevel.WARN]: 'WARN',
  [LogLevel.ERROR]: 'ERROR',
};

/** What has been logged, oldest first. Its text is made for those who read logs. */
export class LogRecords {
  /** @param about lines that stand before all records */
  constructor(
    readonly records: readonly LogRecord[],
    private readonly about: readonly string[] = [],
  ) {}

  toString(): string {
    return [...this.about.map((line) => `${line}\n`), ...this.records.map(toLine)].join('');
  }
}

/** 2024-03-07 09:05:03.120 +01:00  ERROR  ServerActions: fetch cameras | North Gate | Not permitted */
function toLine({ time, level, name, values }: LogRecord): string {
  const text = values.join(' | ').replaceAll('\n', '\n    ');
  return `${localTime(time)}  ${LEVEL_NAMES[level].padEnd(5)}  ${name}: ${text}\n`;
}

/** The time on the device's clock, which its user remembers, and the offset, since a recorder's clock may differ. */
function localTime(time: number): string {
  const offset = -new Date(time).getTimezoneOffset();
  const clock = new Date(time + offset * 60_000).toISOString().replace('T', ' ').replace('Z', '');
  const zone = new Date(Math.abs(offset) * 60_000).toISOString().slice(11, 16);
  return `${clock} ${offset < 0 ? '-' : '+'}${zone}`;
}
