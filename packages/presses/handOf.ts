/** What people press with. Whoever uses keys, or a screen reader, needs none. */
export type Hand = 'finger' | 'pen' | 'mouse';

const HANDS: Readonly<Record<string, Hand>> = { touch: 'finger', pen: 'pen', mouse: 'mouse' };

/** The hand of the last press. Older browsers don't tell which one a click is from. */
let last: Hand | undefined;

const handOfPointer = ({ pointerType }: PointerEvent): Hand => HANDS[pointerType] ?? 'mouse';

/** Only Safari has it. */
const isSafari = (): boolean => 'GestureEvent' in globalThis;

/**
 * Most screen readers press like a mouse, but without any pressure. In Safari no mouse has one, and VoiceOver presses without a size.
 * So do pens, and elsewhere some fingers.
 */
const isByReader = ({ pointerType, pressure, width, height }: PointerEvent): boolean =>
  isSafari()
    ? pointerType !== 'pen' && width === 0 && height === 0
    : pointerType === 'mouse' && pressure === 0;

const handOfPress = (down: PointerEvent): Hand | undefined =>
  isByReader(down) ? undefined : handOfPointer(down);

addEventListener(
  'pointerdown',
  (down) => {
    last = handOfPress(down);
  },
  { capture: true, passive: true },
);

/** Whose hand has made an event of a pointer, or a click; nothing where a key or a screen reader has clicked. */
export function handOf(event: Event): Hand | undefined {
  if (event.type.endsWith('click')) return event instanceof MouseEvent && event.detail > 0 ? last : undefined;
  if (event.type === 'pointerdown') return handOfPress(event as PointerEvent);
  if (event instanceof PointerEvent) return handOfPointer(event);
  return event.type === 'contextmenu' ? last : undefined;
}
