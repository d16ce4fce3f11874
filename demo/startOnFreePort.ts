import { DemoService } from './DemoService';
import type { DemoOptions } from './steering';

/** Starts on the wanted port, or on the next one that is free. */
export async function startOnFreePort({ port = 8081, ...options }: DemoOptions = {}): Promise<DemoService> {
  try {
    return await DemoService.start({ ...options, port });
  } catch (error) {
    if (!isTaken(error) || port >= 65_535) throw error;
    return startOnFreePort({ ...options, port: port + 1 });
  }
}

const isTaken = (error: unknown) => error instanceof Error && 'code' in error && error.code === 'EADDRINUSE';
