import { existsSync } from 'node:fs'
import { extname } from 'node:path'
import type { Readable } from 'node:stream'
import { text } from 'node:stream/consumers'

import type { ChildProcesses } from '../child-processes.ts'
import type { FileFilter } from '../platform.ts'

export type SaveOptions = {
  title?: string
  suggestedPath: string
  filters: readonly FileFilter[]
}

const withExtension = (path: string, filters: readonly FileFilter[]): string => {
  const extensions = filters.flatMap((filter) => filter.extensions)
  const [usual] = extensions
  if (!usual || extensions.includes(extname(path).slice(1).toLowerCase())) return path
  return `${path}.${usual}`
}

const askOnce = async (
  children: ChildProcesses,
  title: string,
  { suggestedPath, filters }: SaveOptions,
): Promise<string | undefined> => {
  const dialog = children.spawn(
    // The program of the message boxes has a chooser too, but ignores Enter and asks on Cancel.
    'zenity',
    [
      '--file-selection',
      '--save',
      '--confirm-overwrite',
      `--title=${title}`,
      `--filename=${suggestedPath}`,
      ...filters.map(({ name, extensions }) => {
        const patterns = extensions.map((extension) => `*.${extension}`)
        return `--file-filter=${name} | ${patterns.join(' ')}`
      }),
    ],
    { stdio: ['ignore', 'pipe', 'ignore'] },
  )
  const status = new Promise<number | null>((resolve, reject) => {
    dialog.once('error', reject)
    dialog.once('close', resolve)
  })
  const [path] = await Promise.all([text(dialog.stdout as Readable), status])
  return (await status) === 0 ? path.replace(/\n$/, '') || undefined : undefined
}

/** The dialog asks before it replaces a file, but only for the name as it was typed. */
export const showSaveDialog = async (
  children: ChildProcesses,
  title: string,
  options: SaveOptions,
): Promise<string | undefined> => {
  const typed = await askOnce(children, options.title ?? title, options)
  if (!typed) return undefined
  const complete = withExtension(typed, options.filters)
  if (complete === typed || !existsSync(complete)) return complete
  return showSaveDialog(children, title, { ...options, suggestedPath: complete })
}
