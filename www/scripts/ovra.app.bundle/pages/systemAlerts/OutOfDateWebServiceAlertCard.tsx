/*
 * Draws the card for an outdated web service and offers up to two ways out: an e-mail that asks
 * for the update, and the update page itself. One value, the page's address as the stores give it,
 * decides both whether the Update button is there and whether the e-mail names the page. The texts
 * come ready from the caller, and dismissing goes through the frame shared with the other cards.
 */
import * as KZWEB2 from '../../../api-v2';
import SystemAlertsActions from '../../actions/SystemAlertsActions';
import { openInSystemBrowser } from '../../libs/device/UrlUtils';
import { canNativelyComposeEmail, composeEmail } from '../../libs/EmailUtils';
import { OemContent } from '../../libs/OemContent';
import type { OutOfDateWebServiceAlert } from '../../libs/SystemAlerts';
import { formatString } from '../../libs/UiUtils';
import { useStores } from '../../libs/useStores';
import ServiceStore from '../../stores/ServiceStore';
import type { AlertTexts } from './describeAlert';
import { SystemAlertsCard } from './SystemAlertsCard';

type OutOfDateWebServiceAlertCardProps = { alert: OutOfDateWebServiceAlert; texts: AlertTexts };

/** Tells of a web service that can be updated, and helps to have that done. */
export function OutOfDateWebServiceAlertCard({ alert, texts }: OutOfDateWebServiceAlertCardProps) {
  // Read through useStores, so that the Update button turns up while the card is on screen, as
  // soon as the store learns that the page answers.
  const updatePage = useStores(() => getUpdatePage(alert));
  // The button is left out when there is no address; the check inside the action also narrows the
  // type for openInSystemBrowser.
  const update = { text: KZ._('Update'), action: () => updatePage && openInSystemBrowser(updatePage) };
  const email = { text: KZ._('Email'), action: () => askForUpdate(texts, updatePage) };
  return (
    <SystemAlertsCard
      texts={texts}
      buttons={[...(canNativelyComposeEmail() ? [email] : []), ...(updatePage ? [update] : [])]}
      onDismiss={() => SystemAlertsActions.dismissOutOfDateWebServiceAlert(alert)}
    />
  );
}

/** The address of the page that updates the web service, where it can be opened from here. */
function getUpdatePage({ service: key }: OutOfDateWebServiceAlert): string | undefined {
  // The alert holds a key, not the service, so the lookup can come back empty; the address is then
  // undefined and no Update button is drawn.
  const service = ServiceStore.getService(key);
  const canOpen = service && ServiceStore.getUpdateInfo(service)?.canDirectRequest;
  return canOpen ? service.url() + KZWEB2.urls.service : undefined;
}

/**
 * Takes the first line of the texts alone, which states the versions; the line after it is
 * addressed to the reader of the card. The recipient stays empty for the user to fill in.
 */
function askForUpdate({ lines: [state = ''] }: AlertTexts, updatePage: string | undefined): void {
  const subject = formatString(KZ._('{0} - Web Service Update Available'), [OemContent.productName]);
  const way = formatString(KZ._('You can update this service by visiting {0}'), [updatePage]);
  composeEmail('', subject, updatePage ? `${state}\n${way}` : state);
}
