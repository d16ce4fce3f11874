import { type FileBridge, getPhoneShell } from '../../host/phoneShell';

/** There is no such file. Any other failure to read one says nothing about whether it exists. */
export class MissingFileError extends Error {}

export async function readSystemFile(directory: string, filename: string): Promise<string> {
  return readText(getFiles('File save plugin not present.'), directory + encodeURIComponent(filename));
}

/** @param path the address of a file, or of the content that another application offers */
export async function readSystemFileUri(path: string): Promise<string> {
  return readText(getFiles('File plugin not present.'), path);
}

async function readText(files: FileBridge, address: string): Promise<string> {
  const text = await files.readText(address);
  if (text === undefined) throw new MissingFileError('There is no such file.');
  return text;
}

/** The files of the phone. Fails with this text where there are none, as in a browser. */
export function getFiles(failure: string): FileBridge {
  const files = getPhoneShell()?.files;
  if (!files) throw new Error(failure);
  return files;
}
