import { saveFiles } from '@brinmoor/files';
import type { PhoneShell, PushedNotification } from '../phoneShell';
import { createRemoteControl } from './createRemoteControl';
import { FakePhone } from './FakePhone';
import { keepCache } from './keepCache';
import { getToken, isKnownToNetwork, listenToPushNetwork } from './listenToPushNetwork';
import { setNetwork } from './setNetwork';

/** Set while the application is closed, which is a page without it. */
const CLOSED_KEY = 'fakePhoneClosed';

/**
 * For the development server: puts a fake phone around the page, and a remote control for it onto the page. Ends when
 * the application is to start, which is at once unless the user has closed it.
 */
export async function startRemotePhone(): Promise<void> {
  const phone = new FakePhone();
  keepCache(phone);
  const remote = createRemoteControl();
  phone.onReceive = ({ subject, contents }) => {
    void saveFiles(contents.map((content) => new File([content], subject)));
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

  let application: 'closed' | 'paused' | 'inFront' = sessionStorage.getItem(CLOSED_KEY)
    ? 'closed'
    : 'inFront';
  phone.push.permission = isKnownToNetwork() ? 'given' : 'notAsked';
  phone.push.token = getToken();
  phone.push.onRemoval = remote.withdrawOffers;
  const makeSomethingHappen = listenToPushNetwork(phone.push.token, (notification) => {
    if (phone.push.permission === 'refused') return;
    if (application === 'inFront') {
      phone.push.notify(withPlace(notification, true));
      return;
    }
    remote.offer(`${notification.title}: ${notification.message}`, () => {
      if (application !== 'inFront') remote.press(application === 'closed' ? 'Open' : 'Paused');
      phone.push.notify(withPlace(notification, false));
    });
  });

  const notificationKeys = [
    { label: 'Make something happen', onPress: makeSomethingHappen },
    {
      label: 'Notifications',
      isOn: () => phone.push.permission !== 'refused',
      onSwitch(isOn: boolean) {
        phone.push.permission = isOn ? 'given' : 'refused';
      },
    },
  ];
  if (application === 'closed') {
    remote.showState('Closed', true);
    await new Promise<void>((resolve) => {
      remote.setKeys([{ label: 'Open', onPress: resolve }, ...notificationKeys]);
    });
    remote.showState('Closed', false);
    sessionStorage.removeItem(CLOSED_KEY);
    application = 'inFront';
  }

  remote.setKeys([
    { label: 'Back', onPress: () => phone.pressBack() },
    {
      label: 'Paused',
      onSwitch(isPaused) {
        application = isPaused ? 'paused' : 'inFront';
        if (isPaused) phone.pause();
        else phone.resume();
      },
    },
    {
      label: 'Close',
      onPress() {
        sessionStorage.setItem(CLOSED_KEY, 'true');
        location.reload();
      },
    },
    { label: 'Offline', onSwitch: (isOffline) => setNetwork(phone.shell, !isOffline) },
    ...notificationKeys,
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
}

/** As the plug-in does: it adds whether the user was looking at the application. */
const withPlace = (notification: PushedNotification, foreground: boolean): PushedNotification => ({
  ...notification,
  additionalData: { ...Object(notification.additionalData), foreground },
});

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
