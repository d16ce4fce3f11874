import { download } from '../download';
import type { PhoneShell } from '../phoneShell';
import { createRemoteControl } from './createRemoteControl';
import { FakePhone } from './FakePhone';
import { setNetwork } from './setNetwork';

/** For the development server: puts a fake phone around the page, and a remote control for it onto the page. */
export function startRemotePhone(): void {
  const phone = new FakePhone();
  const remote = createRemoteControl([
    { label: 'Back', onPress: () => phone.pressBack() },
    { label: 'Paused', onSwitch: (isPaused) => (isPaused ? phone.pause() : phone.resume()) },
    { label: 'Offline', onSwitch: (isOffline) => setNetwork(phone.shell, !isOffline) },
    {
      label: 'Open file by address…',
      onFile(file) {
        const address = `file:///downloads/${encodeURIComponent(file.name)}`;
        phone.files.set(address, file);
        window.handleOpenURL?.(address);
      },
    },
    {
      label: 'Open file as content…',
      onFile: async (file) => window.handleOpenContent?.(await readAsBase64(file)),
    },
  ]);

  phone.onShare = ({ subject, contents }) => {
    for (const content of contents) download(content, subject);
  };
  const bridges: Partial<PhoneShell> = {
    // The fake one forgets at a reload. Without it the browser's encrypted vault keeps the passwords.
    credentials: undefined,
    // The browser has a microphone and speakers of its own.
    audioInput: undefined,
    createFilePlayer: undefined,
    openInSystemBrowser: (address) => remote.showLast('Opened', linkTo(address)),
    composeEmail: async ({ recipient, subject, body }) =>
      remote.showLast('E-mail', [recipient, subject, body].join('\n')),
    exit: () => remote.showState('Exited', true),
    wakeLock: {
      acquire: async () => remote.showState('Kept awake', true),
      release: async () => remote.showState('Kept awake', false),
    },
  };
  window.phoneShell = Object.assign(phone.shell, bridges);
}

/** The user may follow it: a web view that went there would leave the application. */
const linkTo = (address: string) =>
  Object.assign(document.createElement('a'), {
    href: address,
    target: '_blank',
    rel: 'noopener',
    textContent: address,
  });

async function readAsBase64(file: Blob): Promise<string> {
  const bytes = new Uint8Array(await file.arrayBuffer());
  return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''));
}
