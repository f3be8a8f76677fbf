import { readFile, readlink, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

const POLLING_MILLISECONDS = 50
const PATIENCE_MILLISECONDS = 15_000

/** The browser marks its profile with a link to "HOST-ID", which a crash leaves behind. */
const markOf = (profileFolder: string): string => join(profileFolder, 'SingletonLock')

const readMark = (profileFolder: string): Promise<string> =>
  readlink(markOf(profileFolder)).catch(() => '')

const isInUse = async (profileFolder: string): Promise<boolean> => {
  const [id] = /\d+$/.exec(await readMark(profileFolder)) ?? []
  const command = await readFile(`/proc/${id}/cmdline`, 'utf8').catch(() => '')
  // Another program may have the number by now.
  return command.includes(profileFolder)
}

/** Says which computer has left which mark. */
const noteOf = (profileFolder: string): string => join(profileFolder, 'marked-by')

/** For the next start, since computers change their names. A full disk costs only that. */
export const noteMark = async (profileFolder: string, machine: string): Promise<void> => {
  const mark = await readMark(profileFolder)
  await writeFile(noteOf(profileFolder), `${mark} ${machine}`).catch(() => {})
}

/**
 * The browser of an application that was killed saves its page's storage before it ends. The next one
 * would find that storage locked.
 */
export const whenEarlierBrowserEnds = async (
  profileFolder: string,
  machine: string,
): Promise<void> => {
  const end = Date.now() + PATIENCE_MILLISECONDS
  while (await isInUse(profileFolder)) {
    if (Date.now() > end) return
    await wait(POLLING_MILLISECONDS)
  }
  // Under another name than the computer's, the browser takes a mark for that of a computer which
  // shares the folder, and asks.
  const note = await readFile(noteOf(profileFolder), 'utf8').catch(() => '')
  const mark = await readMark(profileFolder)
  if (mark && note === `${mark} ${machine}`) await rm(markOf(profileFolder))
}
