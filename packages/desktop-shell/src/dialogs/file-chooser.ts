import type { Readable } from 'node:stream'
import { text } from 'node:stream/consumers'

import type { ChildProcesses } from '@kavrix/processes'

// The program of the message boxes has a chooser too, but ignores Enter and asks on Cancel.
export const CHOOSER_PROGRAM = 'zenity'

/** The chosen paths, one a line; nothing after a cancel. */
export const askForPaths = async (
  children: ChildProcesses,
  title: string,
  args: readonly string[],
): Promise<string> => {
  const dialog = children.spawn(
    CHOOSER_PROGRAM,
    ['--file-selection', `--title=${title}`, ...args],
    { stdio: ['ignore', 'pipe', 'ignore'] },
  )
  const status = new Promise<number | null>((resolve, reject) => {
    dialog.once('error', reject)
    dialog.once('close', resolve)
  })
  const [paths] = await Promise.all([text(dialog.stdout as Readable), status])
  return (await status) === 0 ? paths.replace(/\n$/, '') : ''
}
