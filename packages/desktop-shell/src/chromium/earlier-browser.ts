import { readFile, readlink } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

const POLLING_MILLISECONDS = 50
const PATIENCE_MILLISECONDS = 15_000

/** The browser marks its profile with a link to "HOST-ID", which a crash leaves behind. */
const isInUse = async (profileFolder: string): Promise<boolean> => {
  const mark = await readlink(join(profileFolder, 'SingletonLock')).catch(() => '')
  const [id] = /\d+$/.exec(mark) ?? []
  const command = await readFile(`/proc/${id}/cmdline`, 'utf8').catch(() => '')
  // Another program may have the number by now.
  return command.includes(profileFolder)
}

/**
 * The browser of an application that was killed saves its page's storage before it ends. The next one
 * would find that storage locked.
 */
export const whenEarlierBrowserEnds = async (profileFolder: string): Promise<void> => {
  const end = Date.now() + PATIENCE_MILLISECONDS
  while (Date.now() < end && (await isInUse(profileFolder))) await wait(POLLING_MILLISECONDS)
}
