/** Ends a habit. */
export type End = () => void;

/** Puts something else in the place of a property until the returned function is called. */
export function replace(owner: object, name: PropertyKey, property: PropertyDescriptor): End {
  const own = Object.getOwnPropertyDescriptor(owner, name);
  Object.defineProperty(owner, name, { configurable: true, ...property });
  return () => {
    if (own) Object.defineProperty(owner, name, own);
    else Reflect.deleteProperty(owner, name);
  };
}
