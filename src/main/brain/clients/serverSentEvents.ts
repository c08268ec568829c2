export type ServerSentEvent = { event: string | null; data: string };

/** Reads lazily. Whenever reading stops, the body is cancelled so that its connection is released. */
export async function* readServerSentEvents(body: ReadableStream<Uint8Array>): AsyncGenerator<ServerSentEvent> {
  let event: string | null = null;
  let dataLines: string[] = [];

  for await (const line of readLines(body)) {
    if (line === '') {
      if (dataLines.length > 0) yield { event, data: dataLines.join('\n') };
      event = null;
      dataLines = [];
    } else if (line.startsWith('event:')) {
      event = line.slice('event:'.length).trim();
    } else if (line.startsWith('data:')) {
      dataLines.push(line.replace(/^data: ?/, ''));
    }
  }
  if (dataLines.length > 0) yield { event, data: dataLines.join('\n') };
}

async function* readLines(body: ReadableStream<Uint8Array>): AsyncGenerator<string> {
  const reader = body.getReader();
  const decoder = new TextDecoder();
  let pending = '';
  try {
    for (let chunk = await reader.read(); !chunk.done; chunk = await reader.read()) {
      const text = decoder.decode(chunk.value, { stream: true });
      pending += text;
      // A fetched document comes as one line of megabytes, which must not be searched again for each of its chunks.
      if (!text.includes('\n')) continue;
      const lines = pending.split(/\r?\n/);
      pending = lines.pop() ?? '';
      yield* lines;
    }
    yield pending + decoder.decode();
  } finally {
    // Cancelling fails only on a body that has already failed, and that failure is on its way to the caller.
    reader.cancel().catch(() => {});
  }
}
