/*
 * Replays made-up events through the application's own actions and then draws the real list of
 * recorders. Two tables drive it: one maps the address of each web service to the events that
 * follow its addition, the other maps the name of each recorder to the events that follow its
 * enabling. The first service's event reads the second table, so both levels run from a single
 * effect. The list itself is given only an id, so its rows must come from the state that these
 * actions change.
 */
import { useEffect } from 'react';
import * as KZWEB2 from '../../api-v2';
import { noteRefusal } from '../../api-v2/request/answers';
import ServerActions from '../../ovra.app.bundle/actions/ServerActions';
import ServiceActions from '../../ovra.app.bundle/actions/ServiceActions';
import { ServersList } from '../../ovra.app.bundle/pages/servers/list/ServersList';
import { createService } from '../../ovra.app.bundle/stores/service/createService';
import { ServerLoginTypes } from '../../ovra.app.bundle/types/ServerLoginTypes';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

const { addService, fetchServersSuccess, performAddressSelectionError, fetchServersError } = ServiceActions;
const { none, explicit } = ServerLoginTypes;

const isIn = (server: KZWEB2.Server) => ServerActions.performLoginSuccess(server, none);
/**
 * The refusal is a failed response with the code for invalid credentials. It passes through
 * noteRefusal first, and what that returns is the status the login error carries.
 */
const isRefused = (server: KZWEB2.Server) => {
  const { invalidCredentials } = KZWEB2.serverLoginError;
  const status = noteRefusal(new KZWEB2.ResponseStatus(false, '', invalidCredentials));
  ServerActions.performLoginError(server, explicit, status);
};
const lacksLogin = (server: KZWEB2.Server) =>
  ServerActions.updateServerSettings({ server, loginType: explicit, username: '', password: '' });

/** With what has happened since each was switched on. */
const recorders: Record<string, ((server: KZWEB2.Server) => void)[]> = {
  'Loading Dock': [isIn],
  'Container Yard': [isIn, ServerActions.fetchCamerasError],
  'Main Gate': [isRefused],
  Lobby: [lacksLogin],
  'Old Mill': [ServerActions.disableServer],
};

/** With what has happened since each was added. */
const services: Record<string, ((service: KZWEB2.Service) => void)[]> = {
  'http://northgate.example/': [
    (service) => {
      // The position in the table becomes the id, so Loading Dock is "0" and Old Mill is "4".
      // Object.keys keeps the written order only for names that are not whole numbers; a recorder
      // called "7" would move to the front.
      const servers = Object.keys(recorders).map(
        (name, id) => new KZWEB2.Server(service, name, `${id}`, false),
      );
      fetchServersSuccess(service, servers);
      // The servers are reported before this loop, and the events get those same objects. Each
      // server is enabled first, so an event such as disableServer has the last word.
      for (const server of servers) {
        ServerActions.enableServer(server);
        for (const happen of recorders[server.name] ?? []) happen(server);
      }
    },
  ],
  'http://yard.example/': [],
  'http://mill.example/': [(service) => performAddressSelectionError(service, 'silent')],
  'https://dock.example/': [(service) => performAddressSelectionError(service, 'foreign')],
  'http://lobby.example/': [(service) => performAddressSelectionError(service, 'unsupported')],
  'http://roof.example/': [fetchServersError],
};

/** Nobody is asked for anything. */
function useSites() {
  // The empty dependency list runs this once per mount, after the first drawing.
  useEffect(() => {
    for (const [url, events] of Object.entries(services)) {
      const added = createService({ slug: new URL(url).host, url, protocol: 'http' });
      addService(added);
      // The service is added before its events run, since they report on a service that should be
      // known by then. The action takes the whole result of createService, the events only the
      // service within it.
      for (const happen of events) happen(added.service);
    }
  }, []);
}

function Show() {
  useSites();
  return (
    <Samples title="List of recorders">
      <Sample name="In every state, with the web services that have none">
        <ServersList id="servers-exhibit" />
      </Sample>
    </Samples>
  );
}

export default { title: 'Recorders', Show } satisfies Exhibit;
