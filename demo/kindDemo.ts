import type { DemoOptions } from './steering';

/**
 * Kinder than any real web service. Tests of single modules get such a demo unless they ask otherwise; what a user does from
 * one end to the other is tried with the usual one.
 */
export const kindDemo = {
  writingTime: 0,
  storingTime: 0,
  retrievalTime: 0,
  noFrame: 'empty',
} satisfies DemoOptions;
