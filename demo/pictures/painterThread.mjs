// Threads start without the loader that reads TypeScript, so this one brings it in.
import { tsImport } from 'tsx/esm/api';

await tsImport('./painterThread.ts', import.meta.url);
