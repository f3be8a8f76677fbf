/*
 * Decides where the media folders of the app lie: below the system's videos folder where there is
 * one, otherwise below the user data. `libraryDirectoriesOf` only joins paths and creates nothing,
 * while the functions that take the application ask the system and look at the disk.
 */
import { existsSync, mkdirSync } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'

import type { Application } from '@kavrix/desktop-shell'

const LIBRARY_FOLDER_IN_VIDEOS = 'Kavrix'
const LIBRARY_FOLDER_IN_USER_DATA = 'library'

export type LibraryDirectories = {
  youtube: string
  twitch: string
  converted: string
  recordings: string
}

export const libraryDirectoriesOf = (folders: {
  videosDirectory: string | undefined
  userDataDirectory: string
}): LibraryDirectories => {
  // `/home/a/Videos` leads to `/home/a/Videos/Kavrix/YouTube`; without it, user data in
  // `/home/a/data` leads to `/home/a/data/library/YouTube`.
  const root = folders.videosDirectory
    ? join(folders.videosDirectory, LIBRARY_FOLDER_IN_VIDEOS)
    : join(folders.userDataDirectory, LIBRARY_FOLDER_IN_USER_DATA)
  return {
    youtube: join(root, 'YouTube'),
    twitch: join(root, 'Twitch'),
    converted: join(root, 'Converted'),
    recordings: join(root, 'Recordings'),
  }
}

export const existingVideosDirectory = (application: Application): string | undefined => {
  try {
    const directory = application.pathOf('videos')
    // A folder that is named but missing counts as none and is not created.
    return existsSync(directory) ? directory : undefined
  } catch (error) {
    console.warn('The system has no videos folder; the library goes to the app data', error)
    return undefined
  }
}

/** Where a person keeps no folder for downloads, they belong in the home folder. */
export const downloadsDirectory = (application: Application): string => {
  try {
    const directory = application.pathOf('downloads')
    // Systems name one before anything was ever downloaded.
    mkdirSync(directory, { recursive: true })
    return directory
  } catch {
    // Reached when the system names no folder and also when the named one can't be created.
    return homedir()
  }
}

export const libraryDirectories = (application: Application): LibraryDirectories =>
  libraryDirectoriesOf({
    videosDirectory: existingVideosDirectory(application),
    userDataDirectory: application.pathOf('user-data'),
  })
