import { clamp } from 'es-toolkit';
import type { ItemId } from '../../api-v2/ItemId';
import { selectorBounds } from '../core/limits';
import { type Fields, isRecord } from '../core/values';

/** Reads single values that may be anything: each function gives the value when it is what it should be, or nothing. */

export const fieldsOf = (value: unknown): Fields => (isRecord(value) ? value : {});

export const textOf = (value: unknown): string | undefined =>
  typeof value === 'string' && value !== '' ? value : undefined;

/** Recorders send their ids as numbers or as texts, and an address has them as they came. */
export const idOf = (value: unknown): ItemId | undefined =>
  typeof value === 'number' && Number.isFinite(value) ? value : textOf(value);

/** The id of a system, which is a text everywhere but in older addresses. */
export function systemIdOf(value: unknown): string | undefined {
  const id = idOf(value);
  return id === undefined ? undefined : `${id}`;
}

/** A place in a list of so many. */
export const indexOf = (value: unknown, length: number): number | undefined =>
  Number.isInteger(value) && Number(value) >= 0 && Number(value) < length ? Number(value) : undefined;

/** The web service takes years of four digits. */
const LATEST_TIME = Date.UTC(9999, 0);

/** A time as a number or as JSON has dates, in milliseconds since 1970. */
export function timeOf(value: unknown): number | undefined {
  const time = typeof value === 'string' ? Date.parse(value) : value;
  return typeof time === 'number' && time >= 0 && time < LATEST_TIME ? Math.floor(time) : undefined;
}

/** What an enumeration's code in an address stands for. */
export const meaningOf = <Meaning extends string>(
  codes: Readonly<Record<Meaning, number>>,
  value: unknown,
): Meaning | undefined => (Object.keys(codes) as Meaning[]).find((meaning) => codes[meaning] === value);

/** The value of a selector of the tool bar, brought within its bounds. */
export function selectionOf(name: keyof typeof selectorBounds, value: unknown): number | undefined {
  const { minValue, maxValue } = selectorBounds[name];
  const wanted = typeof value === 'string' ? Number.parseInt(value, 10) : value;
  if (typeof wanted !== 'number' || Number.isNaN(wanted)) return undefined;
  return Math.round(clamp(wanted, minValue, maxValue));
}
