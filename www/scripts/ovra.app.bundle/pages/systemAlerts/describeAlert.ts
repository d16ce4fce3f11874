/*
 * Turns an alert into the title, subtitle and lines of its card, apart from any drawing, so that
 * the page can filter by the same words that the cards show. The kind of the alert picks the
 * wording. Names and versions that the alert doesn't carry are read from the stores at the time of
 * the call, so a caller has to call again when those change.
 */
import { OemContent } from '../../libs/OemContent';
import type { ConfigAlertError, OutOfDateWebServiceAlert, SystemAlert } from '../../libs/SystemAlerts';
import { formatString } from '../../libs/UiUtils';
import { follow } from '../../stores/aggregators/follow';
import ServiceStore from '../../stores/ServiceStore';

/** What a card says. The filter searches all but the subtitle. */
export type AlertTexts = { title: string; subtitle?: string; lines: readonly string[] };

export function describeAlert(alert: SystemAlert): AlertTexts {
  switch (alert.kind) {
    case 'newApp':
      return {
        title: KZ._('Upgrade to the new app!'),
        lines: [
          KZ._(
            'The new Tandrel Mobile app is now available! Download it for improved performance and a modernized user experience (requires server version 24.09.0 or newer. Please contact your Administrator for details).',
          ),
        ],
      };
    case 'silentPhone':
      return { title: KZ._('Push Notifications'), lines: [alert.description] };
    case 'outOfDate':
      return describeUpdate(alert);
    case 'config':
      // The name of the web service always comes first, with one line per error after it, so a
      // filter finds the card by that name too.
      return {
        title: KZ._('Connection Errors'),
        lines: [follow(alert.service).name, ...alert.errors.map(describeError)],
      };
    case 'whatsNew':
      return {
        title: formatString(KZ._('Whats New in {0} {1}'), [OemContent.productName, alert.version]),
        lines: [KZ._('There are new features, bug fixes and/or enhancements for this version.')],
      };
  }
}

/**
 * An error of a single recorder starts with its name, as in "Dock: No cameras."; one of the whole
 * service stands alone.
 */
const describeError = ({ server, description }: ConfigAlertError) =>
  server ? `${follow(server).name}: ${description}` : description;

/**
 * The running version comes from the alert and the latest one from the store. The order of the
 * lines matters: the e-mail that asks for an update takes the first as its body.
 */
function describeUpdate({ service: key, version }: OutOfDateWebServiceAlert): AlertTexts {
  const service = ServiceStore.getService(key);
  return {
    title: KZ._('Web Service Update Available'),
    subtitle: service?.name,
    lines: [
      formatString(
        KZ._('The web service located at {0} is running version {1}, the latest is version {2}.'),
        [service?.hostUrl, version, ServiceStore.getLatestVersion(key)],
      ),
      KZ._('Please contact your system administrator and request that they update this web service.'),
    ],
  };
}
