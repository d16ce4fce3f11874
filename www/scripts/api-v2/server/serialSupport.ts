import { ServerSerialFunctionality, ServerSerialSupport } from '../events';
import { urls } from '../head/urls';
import { ask, type Callback } from '../request/call';
import { flagOf, listOf, needed, numberOf, recordOf } from '../request/reading';
import type { Server } from '../Server';

const supportRecord = recordOf({
  supports: recordOf({
    advancedLineEnding: flagOf,
    sotMarkers: flagOf,
    xmlFormatting: flagOf,
    replace: flagOf,
    rules: flagOf,
  }),
  uart: numberOf,
  ip: numberOf,
  uses: listOf(numberOf),
  ipTypes: listOf(numberOf),
});

export function getSerialInfo(server: Server, callback: Callback<[ServerSerialSupport]>): void {
  const request = { path: urls.serverSerialInfo, data: { s: server.sessionId } };
  ask(server.service, request, callback, ({ serial }) => {
    const { supports, uart, ip, uses, ipTypes } = needed(supportRecord)(serial, 'serial');
    const functionality = new ServerSerialFunctionality(
      supports?.advancedLineEnding,
      supports?.sotMarkers,
      supports?.xmlFormatting,
      supports?.replace,
      supports?.rules,
    );
    return [new ServerSerialSupport(server, functionality, uart, ip, uses, ipTypes)];
  });
}
