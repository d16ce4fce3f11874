import { noop } from 'es-toolkit';
import { listenToPhone } from '../../host/listenToPhone';
import { getPhoneShell } from '../../host/phoneShell';

/**
 * Tells whether the microphone can be asked for, now and whenever the user allows or forbids it. It opens nothing. The
 * returned function ends that.
 */
export function followMicrophone(onChange: (isAvailable: boolean) => void): () => void {
  const over = new AbortController();
  const tell = (isAvailable: boolean) => !over.signal.aborted && onChange(isAvailable);
  const bridge = getPhoneShell()?.audioInput;
  if (bridge) {
    // One failure says nothing, and the user may have allowed it meanwhile.
    const look = () => bridge.isSupported().then(tell, noop);
    void look();
    listenToPhone('resume', look, { signal: over.signal });
    return () => over.abort();
  }
  // Browsers offer it only to pages that nobody can have tampered with on their way.
  const isOffered = 'mediaDevices' in navigator;
  tell(isOffered);
  if (isOffered) void followPermission(tell, over.signal);
  return () => over.abort();
}

async function followPermission(tell: (isAvailable: boolean) => void, signal: AbortSignal): Promise<void> {
  try {
    const permission = await navigator.permissions.query({ name: 'microphone' });
    const read = () => tell(permission.state !== 'denied');
    read();
    permission.addEventListener('change', read, { signal });
  } catch {
    // This browser tells only those who ask for the microphone itself.
  }
}
