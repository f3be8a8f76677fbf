import { mkdir, rm } from 'node:fs/promises'
import { join } from 'node:path'

import type { Application } from '@kavrix/desktop-shell'

import { replaceApplication, startAfterThisProcess } from './install-release.ts'
import { downloadRelease, fetchLatestRelease, type Release } from './release-feed.ts'
import type { Updater, UpdaterListener } from './updater.ts'
import { isVersionBelow } from './version-order.ts'

const SILENT: UpdaterListener = {
  onUpdateFound() {},
  onNoUpdate() {},
  onDownloadProgress() {},
  onDownloaded() {},
  onError() {},
}

export type ShellUpdaterOptions = {
  application: Application
  /** Where the newest release is described. Without a feed there never is an update. */
  feedUrl: string | undefined
  folder: string
  /** The command that starts the application again. */
  command: readonly string[]
  startAgain?: (command: readonly string[]) => void
}

export const createShellUpdater = (options: ShellUpdaterOptions): Updater => {
  const { application, feedUrl, folder, command, startAgain = startAfterThisProcess } = options
  let listener = SILENT
  let found: Release | undefined
  let downloadedArchive: string | undefined
  let installation: Promise<void> | undefined
  let isRestartWanted = false

  const reportingErrors = async (work: () => Promise<void>): Promise<void> => {
    try {
      await work()
    } catch (error) {
      listener.onError(error)
      throw error
    }
  }

  const install = async (archive: string): Promise<void> => {
    try {
      await replaceApplication(archive, application.folder)
    } catch (error) {
      console.error('Could not install the update', error)
    }
    await rm(archive, { force: true })
    downloadedArchive = undefined
    if (isRestartWanted) startAgain(command)
    application.quit()
  }

  application.onAboutToQuit((quit) => {
    if (!downloadedArchive) return
    quit.hold()
    installation ??= install(downloadedArchive)
  })
  application.onQuitRefused(() => {
    isRestartWanted = false
  })

  return {
    listen(next) {
      listener = next
    },
    check: () =>
      reportingErrors(async () => {
        const latest = feedUrl === undefined ? undefined : await fetchLatestRelease(feedUrl)
        found = latest && isVersionBelow(application.version, latest.version) ? latest : undefined
        if (found) listener.onUpdateFound(found.version)
        else listener.onNoUpdate()
      }),
    download: () =>
      reportingErrors(async () => {
        if (!found) throw new Error('No update was found')
        const { version, sizeBytes: totalBytes } = found
        const archive = join(folder, `kavrix-${version}.tar.gz`)
        await mkdir(folder, { recursive: true })
        await downloadRelease(found, archive, (downloadedBytes) => {
          const fraction = downloadedBytes / totalBytes
          listener.onDownloadProgress({ fraction, downloadedBytes, totalBytes })
        })
        downloadedArchive = archive
        listener.onDownloaded(version)
      }),
    installAndRestart() {
      isRestartWanted = true
      application.quit()
    },
  }
}
