/*
 * Defines where the program and its version file lie in the install folder, and reads back what is
 * installed there. The installer writes to the paths built here, so writing and reading agree on
 * the names.
 */
import { readFile, stat } from 'node:fs/promises'
import { join } from 'node:path'

import { z } from 'zod'

export type YtDlpInstallOptions = {
  /** The folder that holds the program. */
  dir: string
  platform: string
  arch: string
  /** The address of the code host's REST interface. */
  codeHostUrl: string
  fetch: typeof fetch
  now: () => Date
}

export type InstalledYtDlp = { path: string; version: string; installedAt: string }

const versionFileSchema = z.object({ version: z.string(), installedAt: z.string() })

export const ytDlpPathOf = (dir: string, platform: string): string =>
  join(dir, platform === 'win32' ? 'yt-dlp.exe' : 'yt-dlp')

export const versionPathOf = (dir: string): string => join(dir, 'yt-dlp-version.json')

const isRegularFile = async (path: string): Promise<boolean> => {
  try {
    return (await stat(path)).isFile()
  } catch (error) {
    // Only a missing file counts as absent; other failures, such as denied access, reach the
    // caller.
    if (error instanceof Error && 'code' in error && error.code === 'ENOENT') return false
    throw error
  }
}

/**
 * Broken JSON and a wrong shape both give undefined, which `readInstalledYtDlp` passes on as not
 * installed.
 */
const versionFileOf = (text: string): z.output<typeof versionFileSchema> | undefined => {
  try {
    return versionFileSchema.parse(JSON.parse(text))
  } catch {
    return undefined
  }
}

/** A program without a readable version file counts as not installed. */
export const readInstalledYtDlp = async (
  dir: string,
  platform: string,
): Promise<InstalledYtDlp | undefined> => {
  const path = ytDlpPathOf(dir, platform)
  const versionPath = versionPathOf(dir)
  // Both paths must be regular files; a folder under either name counts as not installed.
  if (!(await isRegularFile(path)) || !(await isRegularFile(versionPath))) return undefined
  const installed = versionFileOf(await readFile(versionPath, 'utf8'))
  return installed && { path, ...installed }
}
