import type { CompanionManager } from './companionManager';

/**
 * The fellow parts that one part of the companion works with. They need each other in circles, so a part keeps this
 * record and reads it when it acts, never while it is being built.
 */
export type CompanionParts<Name extends keyof CompanionManager> = Pick<CompanionManager, Name>;
