CREATE TABLE IF NOT EXISTS whisper_sessions (
  id TEXT PRIMARY KEY,
  title TEXT NOT NULL,
  started_at INTEGER NOT NULL,
  ended_at INTEGER NOT NULL,
  duration_seconds INTEGER NOT NULL,
  lens TEXT NOT NULL,
  status TEXT NOT NULL,
  summary TEXT,
  questions_json TEXT NOT NULL DEFAULT '[]',
  whisper_count INTEGER NOT NULL DEFAULT 0,
  tasks_json TEXT NOT NULL DEFAULT '[]',
  coaching TEXT,
  replies_json TEXT NOT NULL DEFAULT '[]',
  -- Null unless the user keeps transcripts.
  transcript_json TEXT
);

CREATE INDEX IF NOT EXISTS whisper_sessions_by_start ON whisper_sessions (started_at DESC);
