// Tests expect dates and numbers as they are written in the United States, wherever they run.
// No variable can say so: on Windows, Node takes its locale from the system alone.
const writers = [
  [Date.prototype, 'toLocaleString'],
  [Date.prototype, 'toLocaleDateString'],
  [Date.prototype, 'toLocaleTimeString'],
  [Number.prototype, 'toLocaleString'],
] as const;

for (const [prototype, name] of writers) {
  const write = Reflect.get(prototype, name);
  Reflect.set(prototype, name, function (this: unknown, locales: string | string[] = [], options?: object) {
    return write.call(this, [locales, 'en-US'].flat(), options);
  });
}
