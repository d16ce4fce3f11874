import type { Dispatcher } from './Dispatcher';
import { ignoreReads } from './reads';
import { runLater } from './runLater';

/** An action by its id. The payload only exists for the type checker. */
export type ActionReference<Payload = unknown, Id extends string = string> = {
  readonly id: Id;
  readonly payload?: Payload;
};

export type Action<Args extends unknown[], Payload, Id extends string = string> = ActionReference<
  Payload,
  Id
> & {
  /** Runs the action's method and hands what it returns to every store. */
  (...args: Args): void;
  /** The same after the current turn of the event loop: for calls during a dispatch or while drawing. */
  defer(...args: Args): void;
};

export type PayloadOf<Reference extends ActionReference> = Exclude<Reference['payload'], undefined>;

/** What a method returns is dispatched, unless it is nothing at all. */
type Dispatched<Method> = Method extends (...args: never[]) => infer Result ? Something<Result> : never;
type Something<Result> = Result extends void ? never : Result;

type ArgumentsOf<Method> = Method extends (...args: infer Args) => unknown ? Args : never;

/** `resetAllData` gives `RESET_ALL_DATA`. */
type ConstantName<
  Rest extends string,
  Last extends string = '',
  Done extends string = '',
> = Rest extends `${infer Next}${infer Others}`
  ? ConstantName<
      Others,
      Next,
      `${Done}${[IsLower<Last>, IsUpper<Next>] extends [true, true] ? '_' : ''}${Uppercase<Next>}`
    >
  : Done;
type IsLower<Letter extends string> = Letter extends Uppercase<Letter> ? false : true;
type IsUpper<Letter extends string> = Letter extends Lowercase<Letter> ? false : true;

export type ActionSet<Methods, SetName extends string> = {
  readonly [Name in keyof Methods & string]: Action<
    ArgumentsOf<Methods[Name]>,
    Dispatched<Methods[Name]>,
    `${SetName}.${Name}`
  >;
} & {
  readonly [Name in keyof Methods & string as ConstantName<Name>]: `${SetName}.${Name}`;
};

const constantName = (name: string) => name.replace(/([a-z])([A-Z])/g, '$1_$2').toUpperCase();

/** Makes an action of every method of the class, and a constant with its id. */
export function createActionSet<Methods extends object, SetName extends string>(
  dispatcher: Dispatcher,
  MethodSet: new () => Methods,
  setName: SetName,
): ActionSet<Methods, SetName> {
  const methods = new MethodSet() as Record<string, (...args: unknown[]) => unknown>;
  const set: Record<string, unknown> = {};
  for (const name of Object.getOwnPropertyNames(MethodSet.prototype)) {
    if (name === 'constructor') continue;
    const id = `${setName}.${name}`;
    const action = (...args: unknown[]) =>
      // Whoever fires it doesn't depend on what the stores read to handle it.
      ignoreReads(() => {
        const payload = methods[name]?.(...args);
        if (payload !== undefined) dispatcher.dispatch({ id, payload });
      });
    const defer = (...args: unknown[]) => runLater(() => action(...args));
    set[name] = Object.assign(action, { id, defer });
    set[constantName(name)] = id;
  }
  return set as ActionSet<Methods, SetName>;
}
