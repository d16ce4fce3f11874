import * as KZWEB2 from '../../api-v2';
import { flagIn, type StoredDocument, textIn } from '../types/StoredDocument';
import { OemContent } from './OemContent';

/* What the user should know about the system itself. An alert never changes: another one takes its place. */

export type ConfigAlertError = {
  /** None when the error is one of the web service itself. */
  server?: KZWEB2.Server;
  /** Translated, for display. */
  description: string;
  /** The id of the action that starts the call that has failed. The error is over once that call succeeds. */
  call?: string;
};

/** What went wrong while a web service, and the recorders behind it, were brought up. */
export class ConfigAlert {
  readonly kind = 'config';

  /** @param errors the latest of each call that has failed, and was made to one and the same source */
  constructor(
    readonly service: KZWEB2.Service,
    readonly errors: readonly ConfigAlertError[],
  ) {}
}

/** There is a newer version of a web service to install. */
export class OutOfDateWebServiceAlert {
  readonly kind = 'outOfDate';

  /**
   * @param service the key of the web service
   * @param version the one that it runs
   */
  constructor(
    readonly service: string,
    readonly version: KZWEB2.ServiceVersion,
    readonly dismissed = false,
  ) {}

  dismiss(): OutOfDateWebServiceAlert {
    return new OutOfDateWebServiceAlert(this.service, this.version, true);
  }

  toStorage(): StoredDocument {
    return { service: this.service, version: this.version.toString(), dismissed: this.dismissed };
  }

  static fromStorage(entry: StoredDocument): OutOfDateWebServiceAlert {
    return new OutOfDateWebServiceAlert(
      textIn(entry, 'service'),
      versionIn(entry),
      flagIn(entry, 'dismissed'),
    );
  }
}

/** The oldest version first; of one version, in the order of the keys. */
export function versionedAlertsSort(
  { service, version }: OutOfDateWebServiceAlert,
  other: OutOfDateWebServiceAlert,
): number {
  if (version.equals(other.version)) return service < other.service ? -1 : 1;
  return version.lessThan(other.version) ? -1 : 1;
}

/** This version of the application has release notes. */
export class WhatsNewAlert {
  readonly kind = 'whatsNew';

  constructor(
    readonly version: KZWEB2.ServiceVersion,
    readonly dismissed = false,
  ) {}

  dismiss(): WhatsNewAlert {
    return new WhatsNewAlert(this.version, true);
  }

  toStorage(): StoredDocument {
    return { version: this.version.toString(), dismissed: this.dismissed };
  }

  static fromStorage(entry: StoredDocument): WhatsNewAlert {
    return new WhatsNewAlert(versionIn(entry), flagIn(entry, 'dismissed'));
  }

  static currentAlert(): WhatsNewAlert {
    return new WhatsNewAlert(versionIn(OemContent));
  }
}

/** This application has a successor. */
export class NewAppAlert {
  readonly kind = 'newApp';

  constructor(readonly dismissed = false) {}
}

/** The user wants notifications, and the phone lets none through. */
export class SilentPhoneAlert {
  readonly kind = 'silentPhone';
  /** Translated, for display. */
  readonly description = KZ._('No notifications reach this phone. Check that its settings allow them.');

  constructor(readonly dismissed = false) {}
}

export type SystemAlert =
  SilentPhoneAlert | ConfigAlert | OutOfDateWebServiceAlert | WhatsNewAlert | NewAppAlert;

/** 0.0.0.0 when there is none that can be read. */
function versionIn(entry: StoredDocument): KZWEB2.ServiceVersion {
  const version = new KZWEB2.ServiceVersion();
  version.populateFromString(textIn(entry, 'version'));
  return version;
}
