import type { Tab } from '../../Tab';

type SocketMessage = { response: { opcode: number; payloadData: string } };

const TEXT = 1;

/** Gives a function that tells how many bytes a page has received since, by sockets and otherwise. */
export async function watchTraffic(tab: Tab): Promise<() => number> {
  let bytes = 0;
  tab.on('Network.dataReceived', ({ dataLength }: { dataLength: number }) => {
    bytes += dataLength;
  });
  tab.on('Network.webSocketFrameReceived', ({ response: { opcode, payloadData } }: SocketMessage) => {
    bytes += opcode === TEXT ? payloadData.length : (payloadData.length * 3) / 4; // in base64
  });
  await tab.send('Network.enable');
  return () => bytes;
}
