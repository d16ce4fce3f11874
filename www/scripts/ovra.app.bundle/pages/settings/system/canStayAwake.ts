import { getPhoneShell } from '../../../host/phoneShell';

/** Whether the application can keep the screen awake: some phones let it, a browser never does. */
export const canStayAwake = (): boolean => getPhoneShell()?.wakeLock !== undefined;
