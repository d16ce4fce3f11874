import { listenToPhone } from './listenToPhone';

/** Tells of every press of the phone's back button, until the returned function is called. */
export function listenToBackButton(onPress: () => void): () => void {
  const listening = new AbortController();
  listenToPhone('backbutton', onPress, { signal: listening.signal });
  return () => listening.abort();
}
