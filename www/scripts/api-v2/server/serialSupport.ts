import { ServerSerialFunctionality, ServerSerialSupport } from '../events';
import { urls } from '../head/urls';
import { type Callback, call } from '../request/call';
import type { Server } from '../Server';

type SupportReply = {
  serial: {
    supports: {
      advancedLineEnding?: boolean;
      sotMarkers?: boolean;
      xmlFormatting?: boolean;
      replace?: boolean;
      rules?: boolean;
    };
    uart?: number;
    ip?: number;
    uses?: number[];
    ipTypes?: number[];
  };
};

export function getSerialInfo(server: Server, callback: Callback<[ServerSerialSupport]>): void {
  const read = ({ serial }: SupportReply): [ServerSerialSupport] => {
    const { advancedLineEnding, sotMarkers, xmlFormatting, replace, rules } = serial.supports;
    return [
      new ServerSerialSupport(
        server,
        new ServerSerialFunctionality(advancedLineEnding, sotMarkers, xmlFormatting, replace, rules),
        serial.uart,
        serial.ip,
        serial.uses,
        serial.ipTypes,
      ),
    ];
  };
  call(server.service, { path: urls.serverSerialInfo, data: { s: server.sessionId } }, callback, read);
}
