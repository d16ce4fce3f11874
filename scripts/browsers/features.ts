/** What the build's targets know, from the data that MDN publishes. */
import data, {
  type BrowserName,
  type Identifier,
  type SimpleSupportStatement,
} from '@mdn/browser-compat-data' with { type: 'json' };
import { TARGETS } from './targets';

/** A function, a property, a class or a global. */
export type Feature = {
  name: string;
  /** The class that has it; empty for what is global. */
  owner: string;
  /** The targets that lack it, such as "safari 16.4". */
  lacking: readonly string[];
};

/** Where a target is a phone's web view, the data has that under a name of its own. */
const WEB_VIEWS: Readonly<Record<string, string>> = { chrome: 'webview_android', safari: 'safari_ios' };

const targets = Object.entries(TARGETS).map(([name, version]) => {
  const browser = (WEB_VIEWS[name] ?? name) as BrowserName;
  return { browser, place: placeOf(browser, version), title: `${name} ${version}` };
});

/** Where a version stands among all of its browser. */
function placeOf(browser: BrowserName, version: string): number {
  return data.browsers[browser].releases[version.replace('≤', '')]?.index ?? Number.POSITIVE_INFINITY;
}

/** Where the first version stands that has a feature under its own name, and for everybody. */
function findFirst(browser: BrowserName, { __compat }: Identifier): number {
  const statements = [__compat?.support[browser] ?? []].flat() as SimpleSupportStatement[];
  const places = statements
    .filter((statement) => !statement.flags && !statement.prefix && !statement.alternative_name)
    .map(({ version_added: version }) => (version ? placeOf(browser, version) : Number.POSITIVE_INFINITY));
  return Math.min(...places);
}

export const findLacking = (feature: Identifier): string[] =>
  targets.filter(({ browser, place }) => findFirst(browser, feature) > place).map(({ title }) => title);

/** The targets that are the first version of their browser to have a feature. */
export const findNew = (feature: Identifier): string[] =>
  targets.filter(({ browser, place }) => findFirst(browser, feature) === place).map(({ title }) => title);

function readMembers(owner: string, { __compat, ...members }: Identifier): Feature[] {
  return Object.entries(members as Record<string, Identifier>)
    .filter(([name, member]) => member.__compat && !name.endsWith('_event'))
    .map(([name, member]) => ({
      name: name.replace(/_static$/, ''),
      owner,
      lacking: findLacking(member),
    }));
}

/** All that the browsers' objects have, by its name. */
export function readFeatures(): ReadonlyMap<string, readonly Feature[]> {
  const { builtins } = data.javascript as { builtins: Identifier };
  const features = new Map<string, Feature[]>();
  for (const objects of [data.api, builtins, builtins.Intl as Identifier]) {
    const members = Object.entries(objects).flatMap(([owner, object]) =>
      readMembers(owner, object as Identifier),
    );
    for (const feature of [...readMembers('', objects), ...members]) {
      const others = features.get(feature.name);
      if (others) others.push(feature);
      else features.set(feature.name, [feature]);
    }
  }
  return features;
}
