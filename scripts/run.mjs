/** Runs a command of the installed packages, after installing what is missing: `node scripts/run.mjs vite build`. */
import { spawn } from 'node:child_process';
import { commandOf, installPackages, root } from './install.mjs';

installPackages();
const [command, ...args] = process.argv.slice(2);
const child = spawn(process.execPath, [commandOf(command), ...args], { cwd: root, stdio: 'inherit' });
// Ctrl-C reaches the child as well: this process only waits for it to end.
for (const signal of ['SIGINT', 'SIGTERM'])
  process.on(signal, () => signal === 'SIGTERM' && child.kill(signal));
child.on('exit', (code, signal) => process.exit(code ?? (signal === 'SIGINT' ? 0 : 1)));
