/** What a press begins with: a finger, a pen, a button of the mouse, a key, or the click of a screen reader. */
type Down = PointerEvent | KeyboardEvent;

type Following<Event = PointerEvent> = {
  /** Whose removal from the page ends the press. Without it, that is the control that was pressed. */
  source?: Element | undefined;
  /** Whether a further finger ends the press, since the two pinch. */
  isAlone?: boolean;
  /** Whether the press lasts while the finger scrolls. */
  lastsInScroll?: boolean;
  onMove?: (event: PointerEvent) => void;
  /** Comes once. @param release nothing where the press was lost, and means nothing any more */
  onEnd: (release: Event | undefined) => void;
  /** Ends it without a call. */
  signal?: AbortSignal | undefined;
};

type Press = {
  readonly down: Down;
  readonly control: Element | undefined;
  readonly followers: Set<Following>;
  /** Ends the listeners on what was pressed. */
  readonly over: AbortController;
  isScrolling: boolean;
};

/** By their pointer, or their key. */
const presses = new Map<number | string, Press>();

/** Those that have ended, for who comes late. */
const ended = new WeakSet<Down>();

const CONTROLS = 'a[href], button, input, select, textarea, [role], [tabindex]';

const idOf = (event: Down): number | string => {
  if (event instanceof KeyboardEvent) return event.code;
  return event.type === 'click' ? event.type : event.pointerId;
};

const isByPointer = ({ down }: Press): boolean => down.type === 'pointerdown';

const isGone = (element: Element | undefined) => element?.isConnected === false;

/** Something else may be drawn where a finger is, and then the press is no longer about that. */
const removal = new MutationObserver(() => {
  for (const press of presses.values())
    for (const follower of press.followers)
      if (isGone(follower.source ?? press.control)) finish(press, follower);
});

function begin(down: Down): Press {
  const { target } = down;
  const press: Press = {
    down,
    control: (target instanceof Element && target.closest(CONTROLS)) || undefined,
    followers: new Set(),
    over: new AbortController(),
    isScrolling: false,
  };
  if (presses.size === 0) removal.observe(document, { childList: true, subtree: true });
  presses.set(idOf(down), press);
  // What is taken off the page keeps its finger, and the window hears no more of it. Nobody listens where nothing is pressed:
  // a mouse that moves then costs nothing, and whoever keeps a press from the page can do so with its end, as tests do.
  if (isByPointer(press)) for (const place of [window, target ?? window]) listen(place, press.over.signal);
  return press;
}

function end(press: Press, release?: Down): void {
  if (presses.get(idOf(press.down)) !== press) return;
  presses.delete(idOf(press.down));
  ended.add(press.down);
  press.over.abort();
  if (presses.size === 0) removal.disconnect();
  for (const follower of press.followers) finish(press, follower, release);
}

function finish({ followers }: Press, follower: Following, release?: Down): void {
  if (followers.delete(follower)) follower.onEnd(release as PointerEvent | undefined);
}

function loseThose(isLost: (press: Press) => boolean): void {
  for (const press of [...presses.values()]) if (isLost(press)) end(press);
}

const loseAll = () => loseThose(() => true);

function onPointerDown(down: PointerEvent): void {
  // A browser that takes a finger over may never tell of its end. The next one tells that it has gone.
  const isBefore = (press: Press) => {
    const { pointerId, pointerType } = press.down as PointerEvent;
    return (
      isByPointer(press) &&
      (pointerId === down.pointerId || (down.isPrimary && pointerType === down.pointerType))
    );
  };
  loseThose(isBefore);
  for (const press of presses.values())
    for (const follower of press.followers) if (follower.isAlone) finish(press, follower);
  begin(down);
}

let lastMove: PointerEvent | undefined;

function onPointerMove(event: PointerEvent): void {
  const press = presses.get(event.pointerId);
  if (!press || event === lastMove) return;
  lastMove = event;
  if (event.buttons === 0)
    end(press); // the button was let go outside of the window
  else for (const { onMove } of press.followers) onMove?.(event);
}

function onRelease(event: Down): void {
  const press = presses.get(idOf(event));
  if (press) end(press, event);
}

function onPointerCancel({ pointerId, pointerType }: PointerEvent): void {
  const press = presses.get(pointerId);
  if (!press) return;
  if (pointerType === 'touch') {
    press.isScrolling = true;
    for (const follower of press.followers) if (!follower.lastsInScroll) finish(press, follower);
  } else end(press);
}

/** Only touches tell of a finger that scrolls. */
function onTouchEnd({ touches }: TouchEvent): void {
  if (touches.length === 0) loseThose(({ isScrolling }) => isScrolling);
}

function listen(target: EventTarget, signal: AbortSignal): void {
  const options = { capture: true, passive: true, signal };
  // Each press has functions of its own: one that the target already has for another finger would leave with that.
  const on = <Name extends keyof WindowEventMap>(name: Name, react: (event: WindowEventMap[Name]) => void) =>
    target.addEventListener(name, (event) => react(event as WindowEventMap[Name]), options);
  on('pointermove', onPointerMove);
  on('pointerup', onRelease);
  on('pointercancel', onPointerCancel);
  on('touchend', onTouchEnd);
  on('touchcancel', onTouchEnd);
}

const isByKey = ({ down }: Press) => down instanceof KeyboardEvent;

addEventListener('pointerdown', onPointerDown, { capture: true, passive: true });
addEventListener('keyup', onRelease, true);
// With the command key, a computer tells of no other key's release.
addEventListener('keyup', ({ key }) => key === 'Meta' && loseThose(isByKey), true);
// The browser's own menu takes the mouse along.
addEventListener('contextmenu', ({ defaultPrevented }) => {
  if (!defaultPrevented)
    loseThose((press) => isByPointer(press) && (press.down as PointerEvent).pointerType !== 'touch');
});
// From now on, nobody would hear that the finger or the key has gone.
addEventListener('blur', loseAll);
document.addEventListener('visibilitychange', loseAll);
document.addEventListener('pause', loseAll);

/**
 * Tells what becomes of a press, and when it is over, whatever ends it: its release, the removal of what was pressed, a window that
 * is hidden or loses the focus, a menu, or a browser that takes the finger over. The click of a screen reader has no release.
 */
export function followPress<Event extends Down>(down: Event, following: Following<Event>): void {
  const { signal } = following;
  if (signal?.aborted) return;
  if (ended.has(down)) {
    following.onEnd(undefined);
    return;
  }
  const known = presses.get(idOf(down));
  if (known && known.down !== down) end(known); // nobody has heard of its release
  const press = known?.down === down ? known : begin(down);
  const follower = following as Following;
  const leave = () => {
    press.followers.delete(follower);
    if (!isByPointer(press) && press.followers.size === 0) end(press);
  };
  press.followers.add(follower);
  signal?.addEventListener('abort', leave, { signal: press.over.signal });
}

/** What is held, and can still mean something. A finger that scrolls can't, and a screen reader holds nothing. */
export const listPressed = (): Down[] =>
  [...presses.values()]
    .filter(({ down, control, isScrolling }) => down.type !== 'click' && !isGone(control) && !isScrolling)
    .map(({ down }) => down);
