/*
 * Draws the row of one recorder, found by its key. What the row shows is read from the stores in
 * one selector and handed out as plain values, while taps look the recorder up anew. A recorder
 * that is missing keeps its box but has no details to open.
 */
import { Icons } from '../../../common/icons/Icons';
import { ListIconPrimary } from '../../../common/list/ListIcon';
import { ListItem } from '../../../common/list/ListItem';
import { useStores } from '../../../libs/useStores';
import { follow } from '../../../stores/aggregators/follow';
import { findServer } from '../../../stores/aggregators/missingServers';
import { getServerState } from '../../../stores/aggregators/Server';
import ServerStore from '../../../stores/ServerStore';
import { ConnectionTypes } from '../../../types/ConnectionTypes';
import { MissingServer } from '../../../types/MissingServer';
import { openServerDetails } from '../openServer';
import { switchServer } from '../switchServer';
import { ServerCheckbox } from './ServerCheckbox';
import { ServerStatus } from './ServerStatus';

type ServersListItemProps = { serverKey: string; selected: boolean };

/** A recorder: how it is doing, and whether it is in use. */
export function ServersListItem({ serverKey, selected }: ServersListItemProps) {
  const shown = useStores(() => {
    const server = findServer(serverKey);
    if (!server) return undefined;
    const status = getServerState(server);
    // An enabled recorder that waits for a log-in is shown without a tick, although the store has
    // it as enabled.
    const isOn = ServerStore.isEnabled(server) && status !== ConnectionTypes.loginRequired;
    const isMissing = server instanceof MissingServer;
    return { name: server.name, host: follow(server.service).hostUrl, status, isOn, isMissing };
  });
  if (!shown) return null;

  const { name, host, status, isOn, isMissing } = shown;
  // Wraps an action so that it gets the recorder as it is at the time of the tap, not as it was
  // when the row was drawn. If it has gone by then, the tap does nothing.
  const withServer = (act: typeof switchServer) => () => {
    const server = findServer(serverKey);
    if (server) act(server);
  };
  // An empty name stays empty in the first line, but the box needs a label for screen readers and
  // gets a substitute.
  return (
    <ListItem
      left={<ListIconPrimary icon={Icons.server} />}
      lines={[name, host, <ServerStatus key="status" status={status} />]}
      right={
        <ServerCheckbox
          checked={isOn}
          label={name || KZ._('Without a name')}
          onTap={withServer(switchServer)}
        />
      }
      selected={selected}
      onTap={isMissing ? undefined : withServer(openServerDetails)}
    />
  );
}
