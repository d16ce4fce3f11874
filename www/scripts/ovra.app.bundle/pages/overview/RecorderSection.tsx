/*
 * Shows one recorder with its state, the form or button that may help, and a card for each camera.
 * What it shows is read from the stores, and what the user does goes out as deferred actions,
 * whose effect comes back through the stores. While there are cameras, the session is checked at
 * the slow interval, so that an ended one is noticed; without cameras there is no such check.
 */
import type * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import { Poll } from '../../common/Poll';
import { withServerAggregator } from '../../libs/aggregators/Server';
import { getCameraKey } from '../../libs/StoreUtils';
import { UxConstants } from '../../libs/UxConstants';
import { useStores } from '../../libs/useStores';
import CameraStore from '../../stores/CameraStore';
import ServerStore from '../../stores/ServerStore';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { CameraCard } from './CameraCard';
import { Connection } from './Connection';
import { describeRecorder } from './describeRecorder';
import styles from './RecorderSection.module.css';

type RecorderSectionProps = { server: KZWEB2.Server };

/** A recorder with its state, and its cameras or the way to them. */
export function RecorderSection({ server }: RecorderSectionProps) {
  const { name, state, cameras } = useStores(withServerAggregator([CameraStore]), () => ({
    name: server.name,
    state: describeRecorder(server),
    cameras: CameraStore.getCamerasForServer(server),
  }));
  // A recorder without stored user data leaves both undefined, and the form starts empty.
  const { username, password } = ServerStore.getUserData(server) ?? {};

  return (
    <section aria-label={name}>
      <Poll
        action={ServerActions.checkSession.defer}
        args={[server]}
        enabled={cameras.length > 0}
        interval={UxConstants.interval.slow}
      />
      <h3 className={styles.name}>{name}</h3>
      <Connection
        state={state}
        username={username}
        password={password}
        onLogIn={(...login) => logIn(server, ...login)}
        onRestart={() => restart(server)}
      />
      <ul className={styles.cameras}>
        {cameras.map((camera) => (
          <CameraCard key={getCameraKey(camera)} camera={camera} />
        ))}
      </ul>
    </section>
  );
}

/** Off and on again, each in a dispatch of its own that is drawn: the recorder is brought up anew. */
function restart(server: KZWEB2.Server): void {
  // In the reverse order the recorder would end up switched off.
  ServerActions.disableServer.defer(server);
  ServerActions.enableServer.defer(server);
}

function logIn(server: KZWEB2.Server, username: string, password: string): void {
  // The settings go first, so that the restart already uses the new user name and password. The
  // explicit type goes with them, as this log-in was typed in by the user.
  ServerActions.updateServerSettings.defer({
    server,
    username,
    password,
    loginType: ServerLoginTypes.explicit,
  });
  restart(server);
}
