import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

import { BinaryUnavailableError } from './binary-errors.ts'
import type { BundledBinary } from './binary-errors.ts'

/** The paths of the programs that one job uses. */
export type ToolPaths = { ffmpeg: string; ffprobe: string; ytDlp: string }

/** A built application carries its programs in this folder beside its main script. */
const PROGRAMS_FOLDER = join(import.meta.dirname, 'programs')

const isExecutable = (path: string): boolean => {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}

const resolveBinary = (binary: BundledBinary): string => {
  const fileName = process.platform === 'win32' ? `${binary}.exe` : binary
  const systemFolders = (process.env.PATH ?? '').split(delimiter).filter(Boolean)
  const path = [PROGRAMS_FOLDER, ...systemFolders]
    .map((folder) => join(folder, fileName))
    .find(isExecutable)
  if (!path) throw new BinaryUnavailableError(binary)
  return path
}

/** Looks again at every call, so that each job sees the programs as they are when it starts. */
export const resolveFfmpeg = (): string => resolveBinary('ffmpeg')

export const resolveFfprobe = (): string => resolveBinary('ffprobe')
