/*
 * Turns text into an integer, or refuses it with status 400.
 */
import { Refusal } from './Refusal';

export function readWholeNumber(text: string): number {
  if (!Number.isInteger(Number(text))) throw new Refusal(`"${text}" is no whole number.`, 400);
  return Number(text);
}
