import { LocalMemoryStore } from './localMemoryStore';
import { MemoryTables } from './memoryTables';

// A process to be killed: it stores facts in the database that its argument names, and prints each id once it is stored.
const store = new LocalMemoryStore(new MemoryTables(process.argv[2] ?? ':memory:'), async () => null);
for (let number = 1; ; number++) {
  const { id } = await store.remember({ statement: `This is fact ${number}.` });
  await new Promise((resolve) => process.stdout.write(`${id}\n`, resolve));
}
