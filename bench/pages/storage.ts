import CameraActions from '../../www/scripts/ovra.app.bundle/actions/CameraActions';
import HistoryActions from '../../www/scripts/ovra.app.bundle/actions/HistoryActions';
import ServerActions from '../../www/scripts/ovra.app.bundle/actions/ServerActions';
import { openStorage } from '../../www/scripts/ovra.app.bundle/utils/storage/openStorage';

const CAMERAS = 1000;
const CAMERAS_PER_SERVER = 20;

const keys = Array.from({ length: CAMERAS }, (_, index) => {
  const serverKey = `k3x9q2m4h7t1/${Math.floor(index / CAMERAS_PER_SERVER)}/`;
  return { serverKey, cameraKey: `${serverKey}|${index}` };
});

/** What the stores keep for a user with a thousand cameras, each of them set up and used. */
const createDocuments = (lastUpdated: string) => ({
  cameras: {
    cameras: keys.map(({ cameraKey }) => ({ cameraKey, ptz: { speed: 5 }, digitalPtz: { speed: 3 } })),
    osd: keys.map(({ cameraKey: key }) => ({
      key,
      position: 'bottom-left',
      content: ['name', 'date', 'time'],
      font: { name: 'Arial', size: 12, color: 16777215, style: 'normal', weight: 'bold', family: 'swiss' },
      lastUpdated,
    })),
  },
  history: {
    lastPruneTime: lastUpdated,
    camera: keys.map(({ serverKey: key }, itemId) => {
      const lastUse = Date.now();
      return { key, itemId, itemType: 'camera', lastUse, useHistory: [lastUse - 1, lastUse] };
    }),
  },
  servers: {
    servers: [...new Set(keys.map(({ serverKey }) => serverKey))].map((serverKey) => ({
      serverKey,
      enabled: true,
      loginType: 3,
      credentials: { username: 'operator', password: `open sesame ${serverKey}` },
    })),
  },
});

/** Loads everything and writes everything back; gives the lengths in milliseconds of the steps that took over 50. */
export async function loadAndWriteBack(): Promise<number[]> {
  const before = createDocuments('2026-01-01T00:00:00Z');
  for (const [key, document] of Object.entries(before)) localStorage.setItem(key, JSON.stringify(document));
  const after = createDocuments('2026-01-02T00:00:00Z');

  const longTasks = watchLongTasks();
  const closeStorage = await openStorage();
  for (const change of [
    () => CameraActions.loadStorageData(after.cameras),
    () => HistoryActions.loadStorageData(after.history),
    () => ServerActions.loadStorageData(after.servers),
  ]) {
    await nextTask();
    change();
  }
  await nextTask();
  closeStorage();
  return longTasks.finish();
}

const nextTask = () => new Promise((resolve) => setTimeout(resolve, 0));

/** Longer than any task that is measured, in milliseconds. */
const LAST_TASK = 300;

/** The browser tells of tasks over 50 ms some time later: a last one, made on purpose, says that it has told all. */
function watchLongTasks() {
  const durations: number[] = [];
  const hasToldAll = new Promise<void>((resolve) => {
    const observer = new PerformanceObserver((list) => {
      durations.push(...list.getEntries().map(({ duration }) => duration));
      if (!durations.some((duration) => duration >= LAST_TASK)) return;
      observer.disconnect();
      resolve();
    });
    observer.observe({ type: 'longtask' });
  });
  return {
    async finish(): Promise<number[]> {
      await nextTask();
      const start = performance.now();
      while (performance.now() - start < LAST_TASK);
      await hasToldAll;
      return durations.slice(0, -1);
    },
  };
}
