import { join } from 'node:path';
import type { ItemTable, MemoryItem } from '@main/memory/local/itemTable';
import { LocalMemoryStore } from '@main/memory/local/localMemoryStore';
import { MemoryTables } from '@main/memory/local/memoryTables';
import type { MemoryImportPayload, WithEmbedding } from '@main/memory/memoryStore';
import type { UserState } from '../frame/cloudStore';
import { sampleMemory } from './sampleMemory';

/** One user's memory in the cloud: a database like the one on their computer, whose vectors come with the requests. */
class CloudMemory {
  private readonly tables: MemoryTables;

  constructor(path: string) {
    this.tables = new MemoryTables(path);
  }

  get store(): LocalMemoryStore {
    return this.storeWith(undefined);
  }

  /** The store for one request, which takes the vector that was sent for whatever it has to embed. */
  storeWith(embedding: number[] | undefined): LocalMemoryStore {
    const store = new LocalMemoryStore(this.tables, async () => (embedding ? [Float32Array.from(embedding)] : null));
    store.stop();
    return store;
  }

  /** Keeps items by their ids, and never lets an older copy undo a newer change. */
  import({ profile, facts, procedures, episodes }: MemoryImportPayload): number {
    const { tables } = this;
    tables.transaction(() => {
      this.importProfile(profile);
      for (const fact of facts) {
        if (!tables.facts.find(fact.id)) tables.facts.insert(fact);
        if (fact.validTo !== null) tables.facts.retire(fact.id, fact.retiredReason ?? '', fact.validTo);
        keepVector(tables.facts, fact);
      }
      for (const procedure of procedures) {
        const held = tables.procedures.withTitle(procedure.title);
        if (held ? held.updatedAt > procedure.updatedAt : tables.procedures.isIdTaken(procedure.id)) continue;
        const kept = { ...procedure, id: held?.id ?? procedure.id };
        tables.procedures.save(kept);
        keepVector(tables.procedures, kept);
      }
      for (const episode of episodes) {
        if (!tables.episodes.isIdTaken(episode.id)) tables.episodes.insert(episode);
        keepVector(tables.episodes, episode);
      }
    });
    return facts.length + procedures.length + episodes.length;
  }

  close(): void {
    this.tables.close();
  }

  /** An upload that is tried again carries the same profile, which must not undo an edit made in between. */
  private importProfile(profile: string): void {
    if (!profile || profile === this.tables.readDocument('imported_profile')) return;
    for (const id of ['profile', 'imported_profile']) this.tables.writeDocument(id, profile, Date.now());
  }
}

function keepVector<Item extends MemoryItem>(table: ItemTable<Item>, item: WithEmbedding<Item>): void {
  if (item.embedding) table.storeVector(item, Float32Array.from(item.embedding));
}

export const cloudMemory: UserState<CloudMemory> = {
  name: 'memory',
  initial(way, userFolder) {
    if (way === 'personal') return new CloudMemory(userFolder ? join(userFolder, 'memory.db') : ':memory:');
    const memory = new CloudMemory(':memory:');
    memory.import(sampleMemory(Date.now()));
    return memory;
  },
};
