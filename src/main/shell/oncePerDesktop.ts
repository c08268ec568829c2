import { type Desktop, desktop } from '@platform/desktop';

/** A value made on first use and kept for as long as the installed desktop: the whole run, or one test. */
export function oncePerDesktop<Value extends object>(make: () => Value): () => Value {
  const values = new WeakMap<Desktop, Value>();
  return () => {
    const value = values.get(desktop()) ?? make();
    values.set(desktop(), value);
    return value;
  };
}
