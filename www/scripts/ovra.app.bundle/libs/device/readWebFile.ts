import { withTimeout } from 'es-toolkit';
import { getPhoneShell } from '../../host/phoneShell';
import { isiOS } from './device';
import { readSystemFileUri } from './readSystemFile';

/** Milliseconds after which nobody waits for a file of the application's own of which nothing comes, or nothing more. */
const PATIENCE = 10_000;

/** Reads a text that lies beside the start page. */
export async function readWebFile(path: string): Promise<string> {
  const text = await (isiOS() ? withTimeout(() => readThroughPhone(path), PATIENCE) : requestText(path));
  // Many a server answers an unknown path with the start page.
  if (/^\s*<(!doctype|html)/i.test(text)) throw new Error(`There is a page in the place of ${path}.`);
  return text;
}

const readThroughPhone = (path: string) =>
  readSystemFileUri(`${getPhoneShell()?.files?.applicationDirectory}www/${path}`);

/** A phone may open the application from a file address. `fetch` refuses those; here they answer with status 0. */
const requestText = (path: string) =>
  new Promise<string>((resolve, reject) => {
    const request = new XMLHttpRequest();
    const fail = () => reject(new Error(`${path} answered with status ${request.status}.`));
    request.open('GET', path);
    const begunAt = performance.now();
    request.timeout = PATIENCE;
    request.onprogress = () => {
      request.timeout = performance.now() - begunAt + PATIENCE; // it counts from the start
    };
    request.onload = () => ([0, 200].includes(request.status) ? resolve(request.responseText) : fail());
    request.onerror = request.ontimeout = fail;
    request.send();
  });
