import type { ChildProcess } from 'node:child_process'
import { writeFile } from 'node:fs/promises'
import { constants, setPriority } from 'node:os'
import { setTimeout as wait } from 'node:timers/promises'

const { PRIORITY_BELOW_NORMAL } = constants.priority

const SESSION_TRIES = 10
/** Linux takes one such change at a time from all its users together, and then none for 0.1 s. */
const SESSION_WAIT_MS = 150

/** Linux divides the processor among sessions first, and each child leads one of its own. */
const stepBackAsSession = async (pid: number): Promise<void> => {
  for (let tries = 0; tries < SESSION_TRIES; tries += 1) {
    try {
      return await writeFile(`/proc/${pid}/autogroup`, String(PRIORITY_BELOW_NORMAL))
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EAGAIN') return
      await wait(SESSION_WAIT_MS, undefined, { ref: false })
    }
  }
}

/**
 * Has a child leave the processor to whoever else wants it. Right after its start: on Linux, threads
 * that it has already begun stay as they are.
 */
export const stepBack = ({ pid }: ChildProcess): void => {
  if (pid === undefined) return
  try {
    setPriority(pid, PRIORITY_BELOW_NORMAL)
  } catch {
    // It has ended, or the system allows no change.
  }
  if (process.platform === 'linux') void stepBackAsSession(pid)
}
