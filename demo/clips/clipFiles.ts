/*
 * Finds clips beside this module and keeps what it has read, so later callers share one buffer and
 * must not write to it.
 */
import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { memoize } from 'es-toolkit';
import type { ClipName } from './clips';

/**
 * Resolved from the module's own place, so the working directory doesn't matter.
 */
export const pathOfClip = (name: ClipName): string => fileURLToPath(new URL(`${name}.mp4`, import.meta.url));

/** A clip as an MP4 file. */
export const readClip: (name: ClipName) => Buffer = memoize((name: ClipName) =>
  readFileSync(pathOfClip(name)),
);
