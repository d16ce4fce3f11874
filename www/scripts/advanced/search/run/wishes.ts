import { clamp } from 'es-toolkit';
import type { MessageArguments } from '../../core/messages';

export type StepSize = MessageArguments<'stepSearch'>[0];

/** What the user wants of a search, whether it is there already or not. */
export type Wish = {
  /** Hundredths of the normal speed: below 0 it plays backwards, at 0 it stands. */
  readonly speed: number;
  /** What is to be done once it stands. */
  readonly step?: StepSize;
};

export const NORMAL_SPEED = 100;
const HIGHEST_SPEED = 6400;
const LOWEST_SPEED = NORMAL_SPEED / 8;

export const standing: Wish = { speed: 0 };
export const playing: Wish = { speed: NORMAL_SPEED };

/** Below 0 it leads back, above 0 forward, and at 0 nowhere. */
export const directionOf = ({ speed, step }: Wish): number => Math.sign(speed || Number(step ?? 0));

/** Both keep the direction. */
export const faster = (speed: number): number => clamp(speed * 2, -HIGHEST_SPEED, HIGHEST_SPEED);
export const slower = (speed: number): number => (Math.abs(speed) > LOWEST_SPEED ? speed / 2 : speed);
