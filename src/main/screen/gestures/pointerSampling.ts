export const samplingIntervalMs = 16;

/** In points; anything less is a hand at rest. */
export const minimumMove = 1.5;
