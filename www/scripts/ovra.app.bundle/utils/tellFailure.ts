import { Logger } from '../libs/Logger';
import { formatString } from '../libs/UiUtils';
import { findRecorder, type NamedItem, nameInPlace } from '../stores/aggregators/placeOf';
import type { SensorActionFailure } from '../types/SecurityIntegrations';
import { tellInTurn } from './tellInTurn';

const logger = Logger.getLogger('Taps');

/** `released`: a trigger is held on no longer, though nobody has switched it off. */
type Failure = SensorActionFailure | 'released';

/** Tells the user that what they have tapped hasn't happened, may not have, or has ended by itself. */
export function tellFailure(item: NamedItem, failure: Failure): void {
  const server = findRecorder(item);
  logger.warn('the user is told of a failure', server.name, item.name, failure);
  tellInTurn(describe(nameInPlace(item), failure), server);
}

function describe(name: string, failure: Failure): string {
  switch (failure) {
    case 'unsent':
      return formatString(KZ._('Unable to perform action on {0}.'), [name]);
    case 'refused':
      return formatString(KZ._('Unable to perform action on {0}'), [name]);
    case 'loggedOut':
      return formatString(KZ._('{0}. Invalid credentials.'), [describe(name, 'refused')]);
    case 'unanswered':
      return formatString(KZ._('No answer about {0}. The action may have been carried out.'), [name]);
    case 'released':
      return formatString(KZ._('{0} is no longer held on.'), [name]);
  }
}
