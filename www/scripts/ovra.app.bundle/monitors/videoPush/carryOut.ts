import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import TourActions from '../../actions/TourActions';
import UiStateActions from '../../actions/UiStateActions';
import { noteOutsideActivity } from '../../host/deviceActivity';
import { PageTypes } from '../../libs/PageTypes';
import { formatString } from '../../libs/UiUtils';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { clearTheWay } from '../../utils/clearTheWay';
import { findPushedTour, getPushedView } from './pushedContent';

const { videoPush } = PanelGroupTypes;
const { fullScreen, hideToolbar } = KZWEB2.VideoPushDisplaySettings;

/** However many messages come at once, only these make themselves felt. */
const MOST_NOTICES = 3;

/** In characters. */
const LONGEST_NAME = 100;

type Message = KZWEB2.VideoPushMessage;

/** Does what others have asked of this display. Of several views and tours, the last that can be shown is. */
export function carryOut(messages: readonly Message[]): void {
  for (const message of messages.toReversed()) if (show(message)) break;
  if (messages.some(wantsFullScreen)) UiStateActions.setFullScreen(true);
  const noticed = messages.filter((message) => isContent(message) || wantsFullScreen(message));
  for (const message of noticed.slice(-MOST_NOTICES)) {
    ApplicationActions.vibrate();
    if (isContent(message)) ApplicationActions.setSnackbar({ message: describe(message) });
  }
}

const isContent = ({ content }: Message) => content instanceof KZWEB2.View || content instanceof KZWEB2.Tour;

const wantsFullScreen = ({ content }: Message) =>
  Array.isArray(content) && (content.includes(fullScreen) || content.includes(hideToolbar));

/** Puts a view or a tour on the panels. One of which this device knows nothing leaves them as they are. */
function show({ content, tourFolders, target }: Message): boolean {
  if (content instanceof KZWEB2.View) {
    const data = getPushedView(content);
    if (!data) return false;
    openPage();
    PanelActions.setView(data);
    return true;
  }
  if (!(content instanceof KZWEB2.Tour)) return false;
  const tour = findPushedTour(content, tourFolders);
  if (!tour) return false;
  openPage();
  TourActions.setTour({ id: videoPush, tour, service: target?.servers[0]?.service });
  return true;
}

function openPage(): void {
  noteOutsideActivity(); // or nothing would play on a display whose streams have stopped, and nothing would stop later
  clearTheWay(videoPush);
  TourActions.removeTour(videoPush);
  PanelActions.clearPanelGroup(videoPush);
  ApplicationActions.changePage(PageTypes.videoPush);
}

function describe({ content, tourFolders, sender }: Message): string {
  const name = [...sender.slice(0, 2 * LONGEST_NAME)].slice(0, LONGEST_NAME).join('');
  const text =
    content instanceof KZWEB2.Tour
      ? describeTour(findPushedTour(content, tourFolders) !== undefined, name !== '')
      : describeView(content instanceof KZWEB2.View && getPushedView(content) !== undefined, name !== '');
  return formatString(text, [name]);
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
