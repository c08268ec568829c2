CREATE TABLE IF NOT EXISTS memory_events (
  id TEXT PRIMARY KEY,
  kind TEXT NOT NULL,
  payload TEXT NOT NULL,
  device_id TEXT NOT NULL,
  created_at INTEGER NOT NULL
);

CREATE TABLE IF NOT EXISTS facts (
  id TEXT PRIMARY KEY,
  statement TEXT NOT NULL,
  category TEXT NOT NULL DEFAULT 'general',
  valid_from INTEGER NOT NULL,
  valid_to INTEGER,
  salience REAL NOT NULL DEFAULT 0.5,
  access_count INTEGER NOT NULL DEFAULT 0,
  last_accessed_at INTEGER,
  source_episode_id TEXT,
  created_at INTEGER NOT NULL,
  embedding BLOB,
  retired_reason TEXT
);

CREATE TABLE IF NOT EXISTS procedures (
  id TEXT PRIMARY KEY,
  title TEXT NOT NULL,
  steps TEXT NOT NULL,
  app_name TEXT,
  created_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL,
  deleted_at INTEGER,
  embedding BLOB
);

CREATE TABLE IF NOT EXISTS episodes (
  id TEXT PRIMARY KEY,
  occurred_at INTEGER NOT NULL,
  app_name TEXT,
  user_text TEXT NOT NULL,
  pavu_text TEXT NOT NULL,
  tools_used TEXT NOT NULL DEFAULT '[]',
  deleted_at INTEGER,
  embedding BLOB
);

CREATE TABLE IF NOT EXISTS documents (
  id TEXT PRIMARY KEY,
  body TEXT NOT NULL,
  updated_at INTEGER NOT NULL
);

CREATE INDEX IF NOT EXISTS episodes_by_time ON episodes (occurred_at);
CREATE INDEX IF NOT EXISTS events_by_time ON memory_events (created_at);

CREATE VIRTUAL TABLE IF NOT EXISTS facts_fts USING fts5(id UNINDEXED, body, tokenize = 'porter unicode61');
CREATE VIRTUAL TABLE IF NOT EXISTS procedures_fts USING fts5(id UNINDEXED, body, tokenize = 'porter unicode61');
CREATE VIRTUAL TABLE IF NOT EXISTS episodes_fts USING fts5(id UNINDEXED, body, tokenize = 'porter unicode61');
