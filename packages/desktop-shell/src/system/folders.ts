/*
 * Locates a person's media folders and the program's data folder. The videos and downloads folders
 * are looked up again at every request, so an edited `user-dirs.dirs` counts without a restart,
 * while the `user-data-dir` switch is read once, when the lookup is created.
 */
import { readFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { join, resolve } from 'node:path'

import { switchValue } from '../switches.ts'

export type SystemFolder = 'videos' | 'downloads' | 'user-data'

const USER_FOLDERS = {
  videos: { key: 'XDG_VIDEOS_DIR', usual: 'Videos' },
  downloads: { key: 'XDG_DOWNLOAD_DIR', usual: 'Downloads' },
}

const configurationFolder = (): string => process.env.XDG_CONFIG_HOME || join(homedir(), '.config')

const readUserFolders = (): string => {
  try {
    return readFileSync(join(configurationFolder(), 'user-dirs.dirs'), 'utf8')
  } catch {
    return ''
  }
}

const userFolder = (folder: keyof typeof USER_FOLDERS): string => {
  const { key, usual } = USER_FOLDERS[folder]
  const home = homedir()
  // With the home `/home/me`, `"$HOME/Clips"` gives `/home/me/Clips` and `"/data/clips"` stays as
  // it is. A missing file reads as empty text, so it ends at the usual name too.
  const chosen = new RegExp(`^\\s*${key}="(\\$HOME)?(/[^"]*)?"`, 'm').exec(readUserFolders())
  if (!chosen) return join(home, usual)
  const path = resolve((chosen[1] ? home : '') + (chosen[2] ?? ''))
  // The home folder itself stands for "there is no such folder".
  if (path === home) throw new Error(`This system has no ${folder} folder`)
  return path
}

export const createFolders = (productName: string, args: readonly string[]) => {
  const userData = switchValue(args, 'user-data-dir')
  return (folder: SystemFolder): string => {
    if (folder !== 'user-data') return userFolder(folder)
    return userData ? resolve(userData) : join(configurationFolder(), productName)
  }
}
