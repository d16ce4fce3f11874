import { steadyNow } from '@brinmoor/chain';

/* What is measured by `steadyNow`, as the clock of this device has it: only that goes on while the application is closed. */

export const toDate = (steadyTime: number): Date => new Date(Date.now() - (steadyNow() - steadyTime));

/** Somebody may have set the clock back since: nothing that has been is still to come. */
export const toSteadyTime = (date: Date): number => steadyNow() - Math.max(Date.now() - date.getTime(), 0);
