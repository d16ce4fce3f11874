import type * as KZWEB2 from '../../../api-v2';
import { isRefusal } from '../../../api-v2/request/answers';
import ServerActions from '../../actions/ServerActions';

/**
 * Asks whether the log-in to a recorder holds. The application logs in anew once it knows of a lost one. It asks by itself only once
 * a minute, and each search would fail until then.
 */
export const checkLogin = (server: KZWEB2.Server): Promise<'holds' | 'lost' | 'unknown'> =>
  new Promise((resolve) => {
    server.checkSession((status, isValid) => {
      // Some web services refuse even this question where the session has ended.
      const isLost = isValid === false || isRefusal(status);
      if (isLost) ServerActions.checkSession(server);
      resolve(isLost ? 'lost' : isValid ? 'holds' : 'unknown');
    });
  });
