/** Tells of every press of the phone's back button, until the returned function is called. */
export function listenToBackButton(onPress: () => void): () => void {
  document.addEventListener('backbutton', onPress);
  return () => document.removeEventListener('backbutton', onPress);
}
