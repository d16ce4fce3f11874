import type { DemoReply, DemoRequest } from '../http';
import { send, succeed } from '../http';
import { Refusal } from '../Refusal';
import type { Site } from '../Site';

/** What the web service is told to do with itself. */
export function act({ configuration }: Site, request: DemoRequest): DemoReply | Promise<DemoReply> {
  const { updates, restarts, ports } = configuration;
  const version = request.data.get('version');

  /** The answer still has to reach the client. */
  const restart = async (): Promise<DemoReply> => {
    await ports.numbers(); // a certificate may have come, for which no port has been taken yet
    return {
      stream: (response) => {
        response.once('close', () => restarts.begin());
        send(response, request, { body: { success: true } });
      },
    };
  };

  switch (request.data.get('action')) {
    case 'restart':
      return restart();
    case 'updatecheck':
      return succeed({ update_info: updates.list() });
    case 'downloadupdate':
      updates.download(version);
      return succeed();
    case 'downloadupdatestatus':
      return succeed(updates.describe(version));
    case 'update':
      updates.install(version);
      return restart();
    default:
      throw new Refusal('There is no such action.', 400);
  }
}
