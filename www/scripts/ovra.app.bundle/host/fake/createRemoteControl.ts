import styles from './remoteControl.module.css';

type RemoteKey = { label: string } & (
  | { onPress: () => void }
  | { onSwitch: (isOn: boolean) => void; isOn?: () => boolean }
  | { onFile: (file: File) => void }
);

type RemoteControl = {
  /** Shows these keys, and no others. */
  setKeys(keys: readonly RemoteKey[]): void;
  /** Presses a key by its label, as the user may. */
  press(label: string): void;
  /** Unfolds the keys and shows one more above them. Pressing it folds them away, so that its effect is in sight. */
  offer(label: string, onPress: () => void): void;
  /** Takes away all keys that were offered and that nobody has pressed. */
  withdrawOffers(): void;
  /** Shows a word in the title, which stays in sight while the keys are folded away, or takes it out. */
  showState(word: string, isOn: boolean): void;
  /** Unfolds the keys and shows below them what the application has handed out last of this kind. */
  showLast(kind: string, content: Node | string): void;
};

/** What the application would take for activity, or for a tap beside its menu. */
const INPUT_EVENTS = [
  ...['pointerdown', 'pointermove', 'pointerup', 'mousedown', 'mousemove', 'mouseup', 'click', 'wheel'],
  ...['touchstart', 'touchmove', 'touchend', 'keydown', 'keyup', 'focusin'],
];

/** Puts a small box of keys above the page. Call it before the application loads, which then never notices it. */
export function createRemoteControl(): RemoteControl {
  const buttons = new Map<EventTarget, RemoteKey>();
  const status = document.createElement('output');
  const title = document.createElement('summary');
  const offers = document.createElement('div');
  const keyboard = document.createElement('div');
  const box = document.createElement('details');
  title.append('Phone', status);
  box.append(title, offers, keyboard);
  offers.className = styles.offers ?? '';
  box.className = styles.remote ?? '';
  box.toggleAttribute('data-beside-layers'); // a phone's buttons also work while a dialog is open
  document.body.append(box);

  const intercept = (event: Event) => {
    const { target, type } = event;
    if (!(target instanceof HTMLElement && box.contains(target))) return;
    event.stopImmediatePropagation();
    if (type === 'mousedown') event.preventDefault(); // the focus stays where it is, as with a real phone's keys
    const key = buttons.get(target);
    if (key && type === 'click') press(key, target);
  };
  for (const type of INPUT_EVENTS) window.addEventListener(type, intercept, true);

  const add = (key: RemoteKey, place: HTMLElement) => {
    const button = createButton(key);
    buttons.set(button, key);
    place.append(button);
    return button;
  };

  const words = new Set<string>();
  const lastOnes = new Map<string, HTMLElement>();
  return {
    setKeys(keys) {
      keyboard.replaceChildren();
      for (const key of keys) add(key, keyboard);
    },
    press(label) {
      for (const button of keyboard.querySelectorAll('button')) {
        const key = buttons.get(button);
        if (key?.label === label) press(key, button);
      }
    },
    offer(label, onPress) {
      const take = () => {
        button.remove();
        box.open = false;
        onPress();
      };
      const button = add({ label, onPress: take }, offers);
      box.open = true;
    },
    withdrawOffers: () => offers.replaceChildren(),
    showState(word, isOn) {
      if (isOn) words.add(word);
      else words.delete(word);
      status.value = [...words].join(', ');
    },
    showLast(kind, content) {
      const paragraph = lastOnes.get(kind) ?? document.createElement('p');
      lastOnes.set(kind, paragraph);
      paragraph.replaceChildren(`${kind}: `, content);
      box.append(paragraph);
      box.open = true;
    },
  };
}

function createButton(key: RemoteKey): HTMLElement {
  const button = Object.assign(document.createElement('button'), { type: 'button', textContent: key.label });
  if ('onSwitch' in key) button.setAttribute('aria-pressed', String(key.isOn?.() ?? false));
  return button;
}

function press(key: RemoteKey, button: HTMLElement): void {
  if ('onPress' in key) {
    key.onPress();
  } else if ('onSwitch' in key) {
    const isOn = button.getAttribute('aria-pressed') !== 'true';
    button.setAttribute('aria-pressed', String(isOn));
    key.onSwitch(isOn);
  } else {
    const chooser = Object.assign(document.createElement('input'), { type: 'file' });
    chooser.onchange = () => chooser.files?.[0] && key.onFile(chooser.files[0]);
    chooser.click();
  }
}
