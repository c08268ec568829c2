import type { DatabaseSync, SQLInputValue } from 'node:sqlite';
import { newId } from '@main/shell/newId';
import type { z } from 'zod';
import { bytesOfVector, vectorFromBytes } from '../vectors';

const randomIdLength = 8;

export interface MemoryItem {
  id: string;
}

export interface Match {
  id: string;
  score: number;
}

export interface TableLayout<Item> {
  name: 'facts' | 'procedures' | 'episodes';
  idPrefix: string;
  /** The select list, with each column named as its field. */
  columns: string;
  /** The condition that a row which was not deleted meets. */
  isLive: string;
  row: z.ZodType<Item>;
  searchText(item: Item): string;
  embeddingText(item: Item): string;
}

interface Selection {
  where?: string;
  values?: SQLInputValue[];
  orderBy?: string;
  limit?: number;
}

/** What facts, procedures and episodes have in common: rows that are found by their words and by their vector. */
export class ItemTable<Item extends MemoryItem> {
  private vectors: Map<string, Float32Array> | null = null;

  constructor(
    private readonly database: DatabaseSync,
    private readonly layout: TableLayout<Item>,
  ) {}

  /** Ids are short enough to collide once there are tens of thousands. */
  unusedId(): string {
    const id = newId(this.layout.idPrefix, randomIdLength);
    return this.isIdTaken(id) ? this.unusedId() : id;
  }

  /** A deleted row that is still there keeps its id. */
  isIdTaken(id: string): boolean {
    return this.database.prepare(`SELECT 1 FROM ${this.layout.name} WHERE id = ?`).get(id) !== undefined;
  }

  protected select({ where = 'TRUE', values = [], orderBy = 'rowid', limit = -1 }: Selection): Item[] {
    const { name, columns, isLive, row } = this.layout;
    return this.database
      .prepare(`SELECT ${columns} FROM ${name} WHERE ${isLive} AND (${where}) ORDER BY ${orderBy} LIMIT ?`)
      .all(...values, limit)
      .map((selected) => row.parse(selected));
  }

  protected count(where: string): number {
    return Number(
      this.database.prepare(`SELECT count(*) AS total FROM ${this.layout.name} WHERE ${where}`).get()?.total,
    );
  }

  /** Gives the number of rows changed. */
  protected run(sql: string, values: SQLInputValue[] = []): number {
    return Number(this.database.prepare(sql).run(...values).changes);
  }

  find(id: string): Item | undefined {
    return this.select({ where: 'id = ?', values: [id] })[0];
  }

  /** Best first, by a score that is above 0. */
  matchKeywords(keywordQuery: string, limit: number): Match[] {
    const index = `${this.layout.name}_fts`;
    return this.database
      .prepare(`SELECT id, bm25(${index}) AS cost FROM ${index} WHERE ${index} MATCH ? ORDER BY cost LIMIT ?`)
      .all(keywordQuery, limit)
      .map(({ id, cost }) => ({ id: String(id), score: -Number(cost) }));
  }

  protected index(item: Item): void {
    this.run(`INSERT INTO ${this.layout.name}_fts (id, body) VALUES (?, ?)`, [item.id, this.layout.searchText(item)]);
  }

  protected unindex(id: string): void {
    this.run(`DELETE FROM ${this.layout.name}_fts WHERE id = ?`, [id]);
    this.vectors?.delete(id);
  }

  embeddingText(item: Item): string {
    return this.layout.embeddingText(item);
  }

  withoutVector(limit: number): Item[] {
    return this.select({ where: 'embedding IS NULL', limit });
  }

  loadVectors(): ReadonlyMap<string, Float32Array> {
    if (this.vectors) return this.vectors;
    const { name, isLive } = this.layout;
    const vectors = new Map<string, Float32Array>();
    const rows = this.database.prepare(`SELECT id, embedding FROM ${name} WHERE ${isLive}`);
    for (const { id, embedding } of rows.iterate()) {
      if (embedding instanceof Uint8Array) vectors.set(String(id), vectorFromBytes(embedding));
    }
    this.vectors = vectors;
    return vectors;
  }

  /** The vector is dropped when its item was forgotten or rewritten while the model worked on it. */
  storeVector(item: Item, vector: Float32Array): void {
    const stored = this.find(item.id);
    if (!stored || this.embeddingText(stored) !== this.embeddingText(item)) return;
    this.run(`UPDATE ${this.layout.name} SET embedding = ? WHERE id = ?`, [bytesOfVector(vector), item.id]);
    this.vectors?.set(item.id, vector);
  }

  clear(): void {
    const index = `${this.layout.name}_fts`;
    this.run(`DELETE FROM ${this.layout.name}`);
    this.run(`DELETE FROM ${index}`);
    // Deleting only marks the words as gone; they stay readable in the index until it is rebuilt.
    this.run(`INSERT INTO ${index} (${index}) VALUES ('rebuild')`);
    this.vectors = null;
  }
}
