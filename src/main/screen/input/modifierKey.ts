/** Control or Option, as the hook tells of it: by its keys going down and up, and by a flag on every key event. */
export class ModifierKey {
  /** Synthesized presses can lack the flags, so the keys that were seen going down are kept as well. */
  private readonly heldKeyCodes = new Set<string>();
  private isFlagInDoubt = false;

  constructor(private readonly keyCodes: string[]) {}

  get isHeld(): boolean {
    return this.heldKeyCodes.size > 0;
  }

  has(key: string): boolean {
    return this.keyCodes.includes(key);
  }

  noteKeyDown(key: string): void {
    if (this.has(key)) this.heldKeyCodes.add(key);
  }

  /** Gives whether the key was seen going down. */
  noteKeyUp(key: string): boolean {
    return this.heldKeyCodes.delete(key);
  }

  /** Gives whether the flag of an event stands for this modifier. Every event must pass through here. */
  readFlag(isSet: boolean): boolean {
    this.isFlagInDoubt &&= isSet;
    return isSet && (!this.isFlagInDoubt || this.isHeld);
  }

  /** Until the flag has been seen off, it counts only along with a key that was seen going down. */
  doubtFlag(): void {
    this.isFlagInDoubt = true;
  }

  /** For when key-ups may be lost, which also leaves the hook's flag set. */
  forget(): void {
    this.heldKeyCodes.clear();
    this.doubtFlag();
  }
}
