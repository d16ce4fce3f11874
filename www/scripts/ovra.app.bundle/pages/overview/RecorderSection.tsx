import type * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import { withServerAggregator } from '../../libs/aggregators/Server';
import { getCameraKey } from '../../libs/StoreUtils';
import { useStores } from '../../libs/useStores';
import CameraStore from '../../stores/CameraStore';
import ServerStore from '../../stores/ServerStore';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { CameraCard } from './CameraCard';
import { describeRecorder } from './describeRecorder';
import { LoginForm } from './LoginForm';
import styles from './RecorderSection.module.css';
import { StateText } from './StateText';

type RecorderSectionProps = { server: KZWEB2.Server };

/** A recorder with its state, and its cameras or the way to them. */
export function RecorderSection({ server }: RecorderSectionProps) {
  const { name, state, cameras } = useStores(withServerAggregator([CameraStore]), () => ({
    name: server.name,
    state: describeRecorder(server),
    cameras: CameraStore.getCamerasForServer(server),
  }));

  return (
    <section className={styles.recorder} aria-label={name}>
      <h3>{name}</h3>
      <StateText state={state} />
      {state.remedy === 'logIn' && (
        <LoginForm
          username={ServerStore.getUserData(server)?.username}
          onLogIn={(username, password) => logIn(server, username, password)}
        />
      )}
      <ul className={styles.cameras}>
        {cameras.map((camera) => (
          <CameraCard key={getCameraKey(camera)} camera={camera} />
        ))}
      </ul>
    </section>
  );
}

/** Off and on again, each in a dispatch of its own that is drawn: the recorder is brought up anew. */
function logIn(server: KZWEB2.Server, username: string, password: string): void {
  ServerActions.disableServer.defer(server);
  ServerActions.updateServerSettings.defer({
    server,
    username,
    password,
    loginType: ServerLoginTypes.explicit,
  });
  ServerActions.enableServer.defer(server);
}
