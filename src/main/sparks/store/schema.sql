CREATE TABLE IF NOT EXISTS agents (
  id TEXT PRIMARY KEY,
  title TEXT NOT NULL,
  task TEXT NOT NULL,
  status TEXT NOT NULL,
  status_detail TEXT,
  current_step TEXT,
  created_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL,
  finished_at INTEGER,
  working_ms INTEGER NOT NULL DEFAULT 0,
  workspace_path TEXT NOT NULL,
  permissions_json TEXT NOT NULL,
  context_json TEXT,
  conversation_json TEXT NOT NULL DEFAULT '[]',
  brain_kind TEXT NOT NULL,
  max_runtime_minutes INTEGER NOT NULL,
  pending_question_json TEXT,
  has_unseen INTEGER NOT NULL DEFAULT 0
);

CREATE TABLE IF NOT EXISTS agent_messages (
  id TEXT PRIMARY KEY,
  agent_id TEXT NOT NULL,
  kind TEXT NOT NULL,
  payload_json TEXT NOT NULL,
  created_at INTEGER NOT NULL,
  seq INTEGER NOT NULL
);

CREATE TABLE IF NOT EXISTS agent_steps (
  id TEXT PRIMARY KEY,
  agent_id TEXT NOT NULL,
  kind TEXT NOT NULL,
  payload_json TEXT NOT NULL,
  created_at INTEGER NOT NULL,
  seq INTEGER NOT NULL
);

CREATE TABLE IF NOT EXISTS agent_artifacts (
  agent_id TEXT NOT NULL,
  path TEXT NOT NULL,
  relative_path TEXT NOT NULL,
  size_bytes INTEGER NOT NULL,
  modified_at INTEGER NOT NULL,
  PRIMARY KEY (agent_id, path)
);

CREATE TABLE IF NOT EXISTS agent_usage (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  agent_id TEXT NOT NULL,
  created_at INTEGER NOT NULL,
  input_tokens INTEGER NOT NULL,
  output_tokens INTEGER NOT NULL,
  cache_creation_input_tokens INTEGER NOT NULL,
  cache_read_input_tokens INTEGER NOT NULL,
  web_search_requests INTEGER NOT NULL,
  web_fetch_requests INTEGER NOT NULL
);

CREATE INDEX IF NOT EXISTS agent_messages_by_agent ON agent_messages (agent_id, seq);
CREATE INDEX IF NOT EXISTS agent_steps_by_agent ON agent_steps (agent_id, seq);
CREATE INDEX IF NOT EXISTS agent_usage_by_agent ON agent_usage (agent_id);
