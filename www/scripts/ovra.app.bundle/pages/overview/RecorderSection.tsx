import type * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import { getCameraKey } from '../../libs/StoreUtils';
import { useStores } from '../../libs/useStores';
import APIFetchStore from '../../stores/APIFetchStore';
import CameraStore from '../../stores/CameraStore';
import { APIFetchState } from '../../types/APIFetchState';
import { CameraCard } from './CameraCard';
import { LoginForm } from './LoginForm';
import styles from './RecorderSection.module.css';

/** What a recorder is doing, told in a word. */
type RecorderState = 'loginRequired' | 'loginFailed' | 'failed' | 'connecting' | 'connected';

function getRecorderState(server: KZWEB2.Server): RecorderState {
  const login = APIFetchStore.getAPIFetchState(server, ServerActions.performLogin);
  const cameras = APIFetchStore.getAPIFetchState(server, ServerActions.fetchCameras);
  if (login === APIFetchState.error) return 'loginFailed';
  if (login === undefined && server.loginRequired) return 'loginRequired';
  if (cameras === APIFetchState.error) return 'failed';
  return cameras === APIFetchState.success ? 'connected' : 'connecting';
}

const stateTexts: Record<RecorderState, string> = {
  loginRequired: KZ.N_('Login Required'),
  loginFailed: KZ.N_('Login Failed'),
  failed: KZ.N_('The cameras could not be read.'),
  connecting: KZ.N_('Connecting'),
  connected: KZ.N_('Connected'),
};

type RecorderSectionProps = {
  server: KZWEB2.Server;
  onLogIn: (username: string, password: string) => void;
};

/** A recorder with its state, and its cameras or the way to them. */
export function RecorderSection({ server, onLogIn }: RecorderSectionProps) {
  const { cameras, isLocked, state } = useStores([APIFetchStore, CameraStore], () => ({
    cameras: CameraStore.getCamerasForServer(server),
    isLocked: !server.isPassthroughServer() && !server.isLoggedIn(),
    state: getRecorderState(server),
  }));

  return (
    <section className={styles.recorder} aria-label={server.name}>
      <h2>{server.name}</h2>
      <p className={styles[state]} role="status">
        {KZ._(stateTexts[state])}
      </p>
      {/* Also while a log-in is on its way: what was typed is still there if it fails. */}
      {isLocked && <LoginForm onLogIn={onLogIn} />}
      <ul className={styles.cameras}>
        {cameras.map((camera) => (
          <CameraCard key={getCameraKey(camera)} camera={camera} />
        ))}
      </ul>
    </section>
  );
}
