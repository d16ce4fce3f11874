import { Logger } from '../../www/scripts/ovra.app.bundle/libs/Logger';

/** Gives the way to read what the logger of this name writes from now on. Test files share one log. */
export async function watchLog(name: string): Promise<() => Promise<string[]>> {
  const read = async () => {
    const { records } = await Logger.getRecords();
    return records.filter((record) => record.name === name).map(({ values }) => values.join(' '));
  };
  const { length } = await read();
  return async () => (await read()).slice(length);
}
