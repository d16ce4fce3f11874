import { StreamFailure } from '../../network/StreamFailure';

const NO_CONTENT = 204;

/** The frame that a web service has answered with. None when nothing is recorded at that time. */
export async function readJpeg(response: Response): Promise<Blob | undefined> {
  if (response.status === NO_CONTENT) return undefined;
  // Such as the log-in page of a hotel's network.
  if (!response.headers.get('Content-Type')?.startsWith('image/')) throw new StreamFailure('retrievalError');
  return response.blob();
}
