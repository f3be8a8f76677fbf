import { existsSync } from 'node:fs'
import { extname } from 'node:path'

import type { ChildProcesses } from '@kavrix/processes'

import type { FileFilter } from '../platform.ts'
import { askForPaths } from './file-chooser.ts'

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
  const path = await askForPaths(children, title, [
    '--save',
    '--confirm-overwrite',
    `--filename=${suggestedPath}`,
    ...filters.map(({ name, extensions }) => {
      const patterns = extensions.map((extension) => `*.${extension}`)
      return `--file-filter=${name} | ${patterns.join(' ')}`
    }),
  ])
  return path || undefined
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
