interface CanvasCall {
  name: string;
  values: unknown[];
  /** The drawing state at the time of the call; `dash` is the line dash. */
  state: Record<string, unknown>;
}

/** A 2-D context that draws nothing and notes every call, with the state that it would have been drawn in. */
export function recordingCanvas(): { context: CanvasRenderingContext2D; calls: CanvasCall[] } {
  const calls: CanvasCall[] = [];
  const savedStates: CanvasCall['state'][] = [];
  let state: CanvasCall['state'] = { globalAlpha: 1, dash: [] };

  const call = (name: string, values: unknown[]) => {
    if (name === 'save') savedStates.push(state);
    else if (name === 'restore') state = savedStates.pop() ?? state;
    else if (name === 'setLineDash') state = { ...state, dash: values[0] };
    else if (name !== 'beginPath') calls.push({ name, values, state });
  };
  const context = new Proxy(Object.create(null), {
    get: (_target, name: string) => state[name] ?? ((...values: unknown[]) => call(name, values)),
    set: (_target, name: string, value) => {
      state = { ...state, [name]: value };
      return true;
    },
  });
  return { context, calls };
}

/** Stands in for `Path2D`, which Node lacks; equal paths compare equal. */
export class RecordingPath {
  readonly commands: unknown[][] = [];

  static {
    for (const name of ['moveTo', 'lineTo', 'quadraticCurveTo', 'arc', 'roundRect', 'closePath']) {
      Reflect.set(RecordingPath.prototype, name, function (this: RecordingPath, ...values: unknown[]) {
        this.commands.push([name, ...values]);
      });
    }
  }
}
