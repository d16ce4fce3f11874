import { steadyNow } from '@brinmoor/chain';
import { untilReleased } from '@brinmoor/presses';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import TourActions from '../../actions/TourActions';
import UiStateActions from '../../actions/UiStateActions';
import { noteOutsideActivity } from '../../host/deviceActivity';
import { LONGEST_TIMER } from '../../libs/longestTimer';
import { PageTypes } from '../../libs/PageTypes';
import { formatString } from '../../libs/UiUtils';
import { untilTrue } from '../../libs/untilTrue';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import HostDeviceStore from '../../stores/HostDeviceStore';
import TapStore from '../../stores/TapStore';
import UiStateStore from '../../stores/UiStateStore';
import { FormTypes } from '../../types/FormTypes';
import { getServiceKey } from '../../types/StoreUtils';
import { clearTheWay } from '../../utils/clearTheWay';
import { getPushedView, lookForPushedTour, lookForPushedView } from './pushedContent';

const { videoPush } = PanelGroupTypes;
const { fullScreen, hideToolbar } = KZWEB2.VideoPushDisplaySettings;

/** However many messages come at once, only these make themselves felt. */
const MOST_NOTICES = 3;

/** In characters. */
const LONGEST_NAME = 100;

/** Milliseconds for which a message waits at most while recorders are asked whether they have what it names. */
const PATIENCE = 5000;

/** Milliseconds for which it waits at most while the user types something, which would be lost afterwards. */
const PATIENCE_WITH_TYPING = 60_000;

type Message = KZWEB2.VideoPushMessage;

type Delivery = {
  messages: readonly Message[];
  /** When it came, by `steadyNow`. */
  since: number;
  /** Whether this device is still the display that was meant. */
  isWanted: () => boolean;
};

/** What has come, and waits for the recorders or for its turn. */
const waiting: Delivery[] = [];

/**
 * Does what others have asked of this display, in the order in which it comes. Of several views and tours that come together, the
 * last that can be shown is.
 */
export function carryOut(messages: readonly Message[], isWanted: () => boolean): void {
  waiting.push({ messages, since: steadyNow(), isWanted });
  if (waiting.length === 1) void carryOutNext();
}

async function carryOutNext(): Promise<void> {
  const [next] = waiting;
  if (!next) return;
  const prepare = () => next.messages.map((message) => prepareTask(message, next.since));
  const isAnswered = () => !prepare().some(({ isAwaited }) => isAwaited);
  try {
    if (!isAnswered()) await untilTrue(isAnswered, PATIENCE);
    await untilReleased(); // whoever is talking keeps their button
    if (prepare().some(({ show }) => show)) await untilUndisturbed(next.since);
    if (next.isWanted()) carryOutTasks(prepare());
  } finally {
    waiting.shift();
    void carryOutNext();
  }
}

/** Waits for as long as another page would take something from the user. How long that is may change meanwhile. */
async function untilUndisturbed(since: number): Promise<void> {
  for (let end = findEnd(since); end > steadyNow(); end = findEnd(since)) {
    await untilTrue(() => findEnd(since) !== end, Math.min(end - steadyNow(), LONGEST_TIMER));
    await untilReleased();
  }
}

/** Until when the page has to stay: whoever the user talks with would fall silent, and what they type would be lost. */
function findEnd(since: number): number {
  const isTyping = isFormOpen() || TapStore.getWaiting().length > 0; // a door may ask for a log-in first
  const typingEnd = isTyping ? since + PATIENCE_WITH_TYPING : Number.NEGATIVE_INFINITY;
  return Math.max(typingEnd, HostDeviceStore.getConversationEnd());
}

/** Whether the user has typed something that they have yet to send. */
const isFormOpen = () => Object.values(FormTypes).some((id) => UiStateStore.getForm(id).isDirty);

/** Something that others have asked for. */
type Task = {
  message: Message;
  /** Whether some recorder has yet to answer whether it has what the message names. */
  isAwaited: boolean;
  /** Puts it on the panels. What this device knows nothing of leaves them as they are. */
  show?: () => void;
};

function carryOutTasks(tasks: readonly Task[]): void {
  tasks.findLast(({ show }) => show)?.show?.();
  if (tasks.some(({ message }) => wantsFullScreen(message))) UiStateActions.setFullScreen(true);
  const noticed = tasks.filter(({ message }) => isContent(message) || wantsFullScreen(message));
  for (const { message, show } of noticed.slice(-MOST_NOTICES)) {
    ApplicationActions.vibrate();
    if (isContent(message)) ApplicationActions.setSnackbar({ message: describe(message, Boolean(show)) });
  }
}

const isContent = ({ content }: Message) => content instanceof KZWEB2.View || content instanceof KZWEB2.Tour;

const wantsFullScreen = ({ content }: Message) =>
  Array.isArray(content) && (content.includes(fullScreen) || content.includes(hideToolbar));

function prepareTask(message: Message, since: number): Task {
  const { content, tourFolders, target } = message;
  if (content instanceof KZWEB2.View) {
    const { kind } = lookForPushedView(content, since);
    const show = () => {
      openPage();
      PanelActions.setView(getPushedView(content));
    };
    // A recorder that is silent may yet be back: until then, its cameras have their places.
    return { message, isAwaited: kind === 'awaited', ...(kind !== 'none' && { show }) };
  }
  if (!(content instanceof KZWEB2.Tour)) return { message, isAwaited: false };
  const service = target?.servers[0]?.service;
  const found = lookForPushedTour(content, tourFolders, service, since);
  if (found.kind !== 'this') return { message, isAwaited: found.kind === 'awaited' };
  const show = () => {
    openPage();
    const ownerKeys = service && [getServiceKey(service)];
    TourActions.setTour({ id: videoPush, tour: found.item, service, ownerKeys });
  };
  return { message, isAwaited: false, show };
}

function openPage(): void {
  noteOutsideActivity(); // or nothing would play on a display whose streams have stopped, and nothing would stop later
  clearTheWay(videoPush);
  TourActions.removeTour(videoPush);
  PanelActions.clearPanelGroup(videoPush);
  ApplicationActions.changePage(PageTypes.videoPush);
}

function describe({ content, sender }: Message, isKnown: boolean): string {
  const name = [...sender.slice(0, 2 * LONGEST_NAME)].slice(0, LONGEST_NAME).join('');
  const describeContent = content instanceof KZWEB2.Tour ? describeTour : describeView;
  return formatString(describeContent(isKnown, name !== ''), [name]);
}

function describeView(isKnown: boolean, isNamed: boolean): string {
  if (isKnown) return isNamed ? KZ._('Received view from {0}.') : KZ._('Received view.');
  return isNamed
    ? KZ._('The view from {0} could not be shown.')
    : KZ._('A received view could not be shown.');
}

function describeTour(isKnown: boolean, isNamed: boolean): string {
  if (isKnown) return isNamed ? KZ._('Received tour from {0}.') : KZ._('Received tour.');
  return isNamed
    ? KZ._('The tour from {0} could not be shown.')
    : KZ._('A received tour could not be shown.');
}
