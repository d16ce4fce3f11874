import type * as KZWEB2 from '../../../../api-v2';
import type { FormChange } from '../../../common/Form';
import type { FoundService } from '../../../libs/connection/findWebService';
import type { NewWebService } from '../../../stores/container/WebService';

/** What the user has entered about a new web service, and what the test of its address has found. */
export type AddServerData = {
  url: string;
  /** The log-in that the web service itself wants; empty until a test has succeeded. */
  authType: string;
  /** What the web service calls itself; empty where it doesn't tell, or only after its own log-in. */
  name: string;
  /** How many recorders were found, in digits; empty until a test has succeeded. */
  serverCount: string;
  /** That of the only recorder. */
  serverName: string;
  /** One of `VALIDATION_RESPONSE_STRINGS`: how the last test or log-in went, unless it went well. */
  serverResponse: string;
  passthrough: boolean;
  /** Whether any recorder is open to all, or logged in to with what the web service keeps. */
  passthroughDisplay: boolean;
  username: string;
  password: string;
  /** None where the web service shows them only after its own log-in. */
  serverList: readonly KZWEB2.Server[] | null;
  /** Where the web service has answered. */
  found: FoundService | null;
};

export type AddServerChange = FormChange<AddServerData>;

/** The fields that hold for one address only, as they are before its test. */
export const UNTESTED: Omit<AddServerData, 'url'> = {
  authType: '',
  name: '',
  serverCount: '',
  serverName: '',
  serverResponse: '',
  passthrough: false,
  passthroughDisplay: false,
  username: '',
  password: '',
  serverList: null,
  found: null,
};

export const EMPTY_FORM: AddServerData = { url: '', ...UNTESTED };

/** Writes one field after the other, as the user would. */
export function writeFields(change: AddServerChange, fields: Partial<AddServerData>): void {
  for (const [key, value] of Object.entries(fields)) change(value, key as keyof AddServerData);
}

export const hasServers = ({ serverCount }: AddServerData): boolean => Number(serverCount) > 0;

export const hasCredentials = ({ username, password }: Partial<AddServerData>): boolean =>
  Boolean(username && password);

export const canAdd = (data: AddServerData): boolean =>
  hasServers(data) && (data.passthrough || hasCredentials(data));

/** What is kept of the form. A log-in that was typed and then given up for passthrough is not. */
export const toNewWebService = ({
  url,
  name,
  authType,
  passthrough,
  username,
  password,
}: AddServerData): NewWebService => ({
  url: url.trim(),
  name,
  authType,
  passthrough,
  username: passthrough ? '' : username,
  password: passthrough ? '' : password,
});
