import { DatabaseSync } from 'node:sqlite'

const IS_BUSY = 5

/** The runtime offers no locks on files, but its database does. One that is forgotten is let go. */
const locks = new Set<DatabaseSync>()

/**
 * Takes the lock until it is given back or this process ends, however it ends. Nothing while somebody
 * else has it.
 */
export const takeFileLock = (path: string): { release(): void } | undefined => {
  const lock = new DatabaseSync(path)
  const release = (): void => {
    locks.delete(lock)
    lock.close()
  }
  try {
    lock.exec('PRAGMA locking_mode = EXCLUSIVE; BEGIN EXCLUSIVE')
    locks.add(lock)
    return { release }
  } catch (error) {
    release()
    if ((error as { errcode?: number }).errcode === IS_BUSY) return undefined
    throw error
  }
}
