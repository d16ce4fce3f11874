/*
 * Runs each section of the benchmark just far enough to see that it can begin: a rejection with
 * HasBegun is the success here, and a section that finishes or fails otherwise fails its test.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { HasBegun, tryOnly } from '../../../bench/begin';
import { sections } from '../../../bench/sections';
import { servePages } from '../../../bench/servePages';

let pages: string;

beforeAll(async () => {
  vi.stubEnv('NODE_ENV', 'production'); // what is measured is built here
  tryOnly();
  const server = await servePages();
  pages = server.url;
  return () => server.close();
}, 300_000);

test.concurrent.each(Object.entries(sections))(
  'the section "%s" of the benchmark can begin',
  async (_, measure) => {
    await expect(measure(async (measured) => void (await measured), pages)).rejects.toThrow(HasBegun);
  },
  600_000,
);
