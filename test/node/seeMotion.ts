import { waitFor } from './engines/waitFor';

/** Milliseconds, for machines that do much else meanwhile: the first picture of a camera is long in the making there. */
const PATIENCE = 90_000;

/** Waits until one picture after another has been taken. */
export async function seeMotion(takePicture: () => Promise<unknown>): Promise<void> {
  const pictures = new Set<unknown>();
  const look = async () => pictures.add(await takePicture()).size > 2; // the first may show nothing yet
  await waitFor('a picture that moves', look, PATIENCE);
}
