/*
 * Keeps at most one pending timer for a name by holding the function that cancels it, and forgets
 * that function when the timer fires or is cleared.
 */
import type { DraftSurroundings } from './draft-surroundings.ts'

/** Timers by name, one for each: setting a name again puts its action off. */
export class DraftTimers {
  readonly #startTimer: DraftSurroundings['startTimer']
  readonly #pending = new Map<string, () => void>()

  constructor({ startTimer }: Pick<DraftSurroundings, 'startTimer'>) {
    this.#startTimer = startTimer
  }

  set(name: string, delayMs: number, action: () => void): void {
    this.clear(name)
    const cancel = this.#startTimer(() => {
      // Removed before the action runs, because the action may set the same name again and that
      // entry must stay.
      this.#pending.delete(name)
      action()
    }, delayMs)
    this.#pending.set(name, cancel)
  }

  has(name: string): boolean {
    return this.#pending.has(name)
  }

  clear(name: string): void {
    this.#pending.get(name)?.()
    this.#pending.delete(name)
  }

  clearAll(): void {
    for (const name of this.#pending.keys()) this.clear(name)
  }
}
