import { join } from 'node:path'

import { findProgram, findProgramIn } from '@kavrix/processes'

import { BinaryUnavailableError } from './binary-errors.ts'
import type { BundledBinary } from './binary-errors.ts'

/** The paths of the programs that one job uses. */
export type ToolPaths = { ffmpeg: string; ffprobe: string; ytDlp: string }

/** A built application carries its programs in this folder beside its main script. */
const PROGRAMS_FOLDER = join(import.meta.dirname, 'programs')

const resolveBinary = (binary: BundledBinary): string => {
  const fileName = process.platform === 'win32' ? `${binary}.exe` : binary
  const path = findProgramIn([PROGRAMS_FOLDER], fileName) ?? findProgram(fileName)
  if (!path) throw new BinaryUnavailableError(binary)
  return path
}

/** Looks again at every call, so that each job sees the programs as they are when it starts. */
export const resolveFfmpeg = (): string => resolveBinary('ffmpeg')

export const resolveFfprobe = (): string => resolveBinary('ffprobe')
