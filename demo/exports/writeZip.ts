import { Zip, ZipPassThrough } from 'fflate';
import type { ExportFile } from './Export';

/** Files in a ZIP file, each written while it is being sent. They don't get smaller, since video doesn't. */
export async function* writeZip(files: readonly ExportFile[]): AsyncGenerator<Uint8Array> {
  const written: Uint8Array[] = [];
  const zip = new Zip((error, piece) => {
    if (error) throw error;
    written.push(piece);
  });
  for (const { name, write } of files) {
    const entry = new ZipPassThrough(name);
    zip.add(entry);
    for await (const piece of write()) {
      entry.push(piece);
      yield* written.splice(0);
    }
    entry.push(new Uint8Array(), true);
  }
  zip.end();
  yield* written;
}
