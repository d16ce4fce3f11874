/** What only some browsers tell, and TypeScript therefore doesn't know. */
type BrowserNetwork = Partial<EventTarget> & { type?: string };

/**
 * Tells when the device has changed to another kind of network without a gap, as from a mobile one to the Wi-Fi at home. The
 * event "online" tells only of the end of a gap.
 */
export function listenToNetwork(onChange: () => void, signal: AbortSignal): void {
  const { connection: network }: { connection?: BrowserNetwork } = navigator as object;
  let before = network?.type;
  const onEvent = () => {
    const kinds = [before, network?.type];
    before = network?.type;
    // The event also tells of every new measurement.
    if (kinds[0] !== kinds[1] && !kinds.includes('none')) onChange();
  };
  network?.addEventListener?.('change', onEvent, { signal });
}
