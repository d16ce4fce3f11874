/*
 * Shows the app's passing messages and its full screen mode on demand: each sample is a button,
 * and a tap on it calls an application action. Show renders InAppNotification, Snackbar and
 * FullScreenContainer once, below the samples and without props, so what they display doesn't come
 * from the sample that was tapped. Notifications go through notify, which fills in whatever a
 * sample leaves out, and snackbar buttons are built by buttonWith.
 */
import type { ReactNode } from 'react';
import ApplicationActions from '../../ovra.app.bundle/actions/ApplicationActions';
import UiStateActions from '../../ovra.app.bundle/actions/UiStateActions';
import { TextButton } from '../../ovra.app.bundle/common/buttons/TextButton';
import { FullScreenContainer } from '../../ovra.app.bundle/fullscreen/FullScreenContainer';
import { InAppNotification } from '../../ovra.app.bundle/inappnotification/InAppNotification';
import { generateShortId } from '../../ovra.app.bundle/libs/GeneralUtils';
import { UxConstants } from '../../ovra.app.bundle/libs/UxConstants';
import { Snackbar } from '../../ovra.app.bundle/Snackbar';
import type { InAppNotification as Notification } from '../../ovra.app.bundle/types/InAppNotification';
import { AwkwardSamples } from '../AwkwardSamples';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

const { setSnackbar, setInAppNotification } = ApplicationActions;

/**
 * The action has to come wrapped in a function: it runs on the tap. Passing the result of a call
 * instead would send the message while the exhibit renders.
 */
const showButton = (show: () => void): ReactNode => <TextButton onTap={show}>Show</TextButton>;

/**
 * Later keys win, so the spread must stay last: notify({ timeout }) keeps the default header and
 * content, while the awkward samples replace both. An id is asked for on each call, not once for
 * the exhibit.
 */
const notify = (others: Partial<Notification>) =>
  setInAppNotification({
    id: generateShortId(),
    header: 'Motion at North Gate',
    content: 'Loading Dock has reported motion outside of working hours.',
    ...others,
  });

/**
 * These objects are shared between samples, so a variant is made by spreading, as in { ...VIEW,
 * disabled: true }, and never by changing them in place.
 */
const DISMISS = { content: 'Dismiss', closeOnTap: true };
const VIEW = { content: 'View', closeOnTap: true };

/**
 * The callback sends a second snackbar, so that a tap on the button has a visible result.
 */
const buttonWith = (text: string) => ({ text, callback: () => setSnackbar({ message: 'Done.' }) });

const Show = () => (
  <>
    <Samples title="Snackbar">
      <Sample name="A message">
        {showButton(() => setSnackbar({ message: 'The view has been saved.' }))}
      </Sample>
      <Sample name="With a button">
        {showButton(() =>
          setSnackbar({ message: 'Permission required to play audio', button: buttonWith('Enable Audio') }),
        )}
      </Sample>
      <AwkwardSamples>
        {(text) => showButton(() => setSnackbar({ message: text, button: buttonWith(text) }))}
      </AwkwardSamples>
    </Samples>
    <Samples title="Notification">
      <Sample name="With buttons">{showButton(() => notify({ buttons: [VIEW, DISMISS] }))}</Sample>
      <Sample name="A disabled button">
        {showButton(() => notify({ buttons: [{ ...VIEW, disabled: true }, DISMISS] }))}
      </Sample>
      <Sample name="Goes by itself">
        {showButton(() => notify({ timeout: UxConstants.timeout.medium }))}
      </Sample>
      <Sample name="Stays until it is swiped away">{showButton(() => notify({}))}</Sample>
      <AwkwardSamples>
        {(text) =>
          showButton(() => notify({ header: text, content: text, buttons: [{ content: text }, DISMISS] }))
        }
      </AwkwardSamples>
    </Samples>
    <Samples title="Full screen">
      <Sample name="A tap or Tab brings the way out back">
        {showButton(() => UiStateActions.setFullScreen(true))}
      </Sample>
    </Samples>
    <InAppNotification />
    <Snackbar />
    <FullScreenContainer />
  </>
);

export default { title: 'Messages, full screen', Show } satisfies Exhibit;
