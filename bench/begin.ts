/** What a section fails with in a trial, as soon as it could begin to measure. */
export class HasBegun extends Error {}

let isTrial = false;

/** From now on no section measures anything: this finds out whether it could. */
export function tryOnly(): void {
  isTrial = true;
}

/** Each section calls this before its first measurement, once that has before it what is to be measured. */
export function begin(): void {
  if (isTrial) throw new HasBegun();
}
