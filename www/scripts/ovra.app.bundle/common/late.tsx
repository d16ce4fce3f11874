import { noop } from 'es-toolkit';
import { type ComponentType, type ReactNode, useEffect, useSyncExternalStore } from 'react';
import { loadPersistently } from '../libs/loadPersistently';

type LateComponent<Props> = ComponentType<Props> & {
  /** Loads it before it is needed. Ends once that is done, or has failed. */
  preload(): Promise<void>;
};

/**
 * A component whose code comes by `import()`, when it is first drawn or earlier. Until then it draws its children alone, and
 * without a network it is tried again until it is there. Not `lazy`, whose `Suspense` holds back for 300 ms what follows its
 * fallback.
 */
export function late<Props extends object>(load: () => Promise<ComponentType<Props>>): LateComponent<Props> {
  const listeners = new Set<() => void>();
  let Loaded: ComponentType<Props> | undefined;
  let loading: Promise<void> | undefined;

  const begin = async () => {
    try {
      Loaded = await load();
    } finally {
      if (!Loaded) loading = undefined; // the next use tries again
    }
    for (const listener of listeners) listener();
  };
  const attempt = () => {
    loading ??= begin();
    return loading;
  };
  const listen = (listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };
  const keepTrying = () => {
    const drawing = new AbortController();
    loadPersistently(attempt, drawing.signal).catch(noop);
    return () => drawing.abort();
  };

  // biome-ignore lint/correctness/noComponentHookFactories: it is called where modules load, once for each component.
  function Late(props: Props): ReactNode {
    const Component = useSyncExternalStore(listen, () => Loaded);
    useEffect(keepTrying, []);
    if (Component) return <Component {...props} />;
    return 'children' in props ? (props.children as ReactNode) : null;
  }
  return Object.assign(Late, { preload: () => attempt().catch(noop) });
}
