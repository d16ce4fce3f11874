import { union } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { hasRealSource } from '../../libs/PushNotifyUtils';
import { getLinkSideKey } from './linkSides';

type Profile = Pick<KZWEB2.EventMonitorProfile, 'name' | 'events'>;

/** A profile has no id. Its links have, and keep theirs when it gets another name. */
export type ActiveProfile = {
  readonly name: string;
  /** The GUIDs of its links. Earlier versions have stored none. */
  readonly guids: readonly string[];
};

/** The profile as a recorder's new list calls it, which needn't tell of it at all. */
export function followName(active: ActiveProfile, listed: readonly Profile[]): ActiveProfile {
  const own = listed.filter(({ events }) => events.some(({ guid }) => active.guids.includes(guid)));
  const name = own.some((profile) => profile.name === active.name) ? undefined : own[0]?.name;
  return name === undefined ? active : { ...active, name };
}

/** A recorder that is away may still list some of the links that were known before. */
export function withLinksOf({ name, guids }: ActiveProfile, { events }: Profile): ActiveProfile {
  return {
    name,
    guids: union(
      guids,
      events.map(({ guid }) => guid),
    ),
  };
}

/**
 * The recorders that have reported the active profile, by key, also those that are logged out now. Each has the GUIDs of the links
 * that begin there, as it has listed them last.
 */
export type Reporters = Readonly<Record<string, readonly string[]>>;

/** Notes what a recorder reports of the profile of a name. One that has never reported it is none of its reporters. */
export function withReport(
  reporters: Reporters,
  key: string,
  name: string | undefined,
  listed: readonly Profile[],
): Reporters {
  const profile = listed.find((each) => each.name === name);
  if (!profile && !(key in reporters)) return reporters;
  const own = profile?.events.filter(
    (link) => hasRealSource(link) && link.source && getLinkSideKey(link.source) === key,
  );
  return { ...reporters, [key]: own?.map(({ guid }) => guid) ?? [] };
}
