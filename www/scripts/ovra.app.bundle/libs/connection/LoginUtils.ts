import type * as KZWEB2 from '../../../api-v2';
import type { Option } from '../../types/Option';
import { ServerLoginInfo, type ServerLoginType, ServerLoginTypes } from '../../types/ServerLoginTypes';
import type { ServerUserData } from '../../types/ServerUserData';
import type { ServiceUserData } from '../../types/ServiceUserData';

/** One way to log in that the user can choose. */
export type LoginSelections = Option<ServerLoginType>;

/** The ways to log in to a recorder, in the order in which they are offered. */
export function getAvailableLoginTypes(
  { canAutoLogin, loginRequired }: Pick<KZWEB2.Server, 'canAutoLogin' | 'loginRequired'>,
  serviceUserData?: Pick<ServiceUserData, 'useDefaultCredentials'>,
): LoginSelections[] {
  if (!serviceUserData) return [];
  const { serviceDefault, auto, none, explicit } = ServerLoginTypes;
  const types: ServerLoginType[] = [];
  if (serviceUserData.useDefaultCredentials) types.push(serviceDefault);
  if (canAutoLogin) types.push(auto);
  if (!loginRequired) types.push(none);
  types.push(explicit);
  return types.map((key) => ({ key, display: KZ._(ServerLoginInfo[key].display) }));
}

/** The type in force: the stored one as long as it is still on offer. */
export function getLoginType(
  serverUserData: Pick<ServerUserData, 'loginType'> | undefined,
  loginSelections: readonly LoginSelections[],
): ServerLoginType {
  const stored = loginSelections.find(({ key }) => key === serverUserData?.loginType);
  return stored && stored.key !== ServerLoginTypes.notSet ? stored.key : ServerLoginTypes.explicit;
}
