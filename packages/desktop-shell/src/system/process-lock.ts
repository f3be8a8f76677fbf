import { DatabaseSync } from 'node:sqlite'

const IS_BUSY = 5

/** The runtime offers no locks on files, but its database does. One that is forgotten is let go. */
const locks: DatabaseSync[] = []

/** Takes the lock until this process ends, however it ends. False while another one has it. */
export const takeProcessLock = (path: string): boolean => {
  const lock = new DatabaseSync(path)
  try {
    lock.exec('PRAGMA locking_mode = EXCLUSIVE; BEGIN EXCLUSIVE')
    locks.push(lock)
    return true
  } catch (error) {
    lock.close()
    if ((error as { errcode?: number }).errcode === IS_BUSY) return false
    throw error
  }
}
