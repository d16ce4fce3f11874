import type { DemoService } from '../../../demo/DemoService';
import type { LoggedRequest } from '../../../demo/steering';
import { findSecrets } from '../../findSecrets';
import type { Login } from './user';

/** A line for each request that tells a secret of a site where it may not stand, as one to a stranger, and for what tells it. */
export const findLeaks = (
  requests: readonly LoggedRequest[],
  site: DemoService,
  { username, password }: Login,
): string[] => {
  const secrets = [...site.secrets(), password];
  return requests.flatMap(({ method, path, query, form, headers }) =>
    [['path', path] as const, ...query, ...form, ...Object.entries(headers)]
      .filter(([, value]) => value === username || findSecrets(value, secrets).length > 0)
      .map(([name, value]) => `${method} ${path} has the ${name} "${value}"`),
  );
};
