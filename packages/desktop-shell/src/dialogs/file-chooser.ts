import type { Readable } from 'node:stream'
import { text } from 'node:stream/consumers'

import type { ChildProcesses } from '@kavrix/processes'

import { programEnvironment } from '../program-environment.ts'

// The program of the message boxes has a chooser too, but ignores Enter and asks on Cancel.
export const CHOOSER_PROGRAM = 'zenity'

const CANCELLED = 1

/** The chosen paths, one a line; nothing after a cancel. Fails where no dialog can be shown. */
export const askForPaths = async (
  children: ChildProcesses,
  title: string,
  args: readonly string[],
): Promise<string> => {
  const dialog = children.spawn(
    CHOOSER_PROGRAM,
    ['--file-selection', `--title=${title}`, ...args],
    { stdio: ['ignore', 'pipe', 'pipe'], env: programEnvironment() },
  )
  const ended = new Promise<number | null>((resolve, reject) => {
    dialog.once('error', reject)
    dialog.once('close', resolve)
  })
  const [status, paths, complaints] = await Promise.all([
    ended,
    text(dialog.stdout as Readable),
    text(dialog.stderr as Readable),
  ])
  if (status === 0) return paths.replace(/\n$/, '')
  if (status === CANCELLED) return ''
  throw new Error(`${CHOOSER_PROGRAM} ended with status ${status}: ${complaints.trim()}`)
}
