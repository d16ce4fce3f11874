import * as KZWEB2 from '../../www/scripts/api-v2';
import { resultsOf } from './answerOf';
import type { Demo } from './demo';

/** Gives the recorder `warehouse` another name, as somebody does who looks after it from elsewhere. */
export async function renameWarehouse({ url }: Demo, name: string): Promise<void> {
  const warehouse = new KZWEB2.Server(new KZWEB2.Service(url), 'Warehouse', '12');
  await resultsOf((callback) => warehouse.login(callback, 'admin', 'gate'));
  const [system] = await resultsOf<[KZWEB2.SystemConfig]>((callback) =>
    warehouse.getSystemInformation(callback),
  );
  await resultsOf((callback) => system.setSystemName(callback, name));
}
