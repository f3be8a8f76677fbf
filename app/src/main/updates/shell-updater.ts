/*
 * Finds a newer release, downloads its archive and puts it in place of the application while that
 * is quitting. `check` sets `found`, `download` turns it into `downloaded`, and the quit handler
 * installs what `downloaded` holds, so the steps need that order. `installAndRestart` only notes
 * the wish to restart and quits, which leads to the same handler. Failures of `check` and
 * `download` reach both the listener and the caller.
 */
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

/** Tells the next start of a version that was already tried in vain, or it would try for ever. */
const switchWithout = ({ version }: Release): string => `--without-update=${version}`

export const createShellUpdater = (options: ShellUpdaterOptions): Updater => {
  const { application, feedUrl, folder, command, startAgain = startAfterThisProcess } = options
  let listener = SILENT
  let found: Release | undefined
  let downloaded: { release: Release; archive: string } | undefined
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

  const install = async (release: Release, archive: string): Promise<void> => {
    let nextCommand = command
    try {
      await replaceApplication(archive, application.folder)
    } catch (error) {
      console.error('Could not install the update', error)
      // The old application starts again with a switch that makes its next check refuse this same
      // version.
      nextCommand = [...command, switchWithout(release)]
    }
    await rm(archive, { force: true })
    // The quit below runs the quit handler again, which would hold it once more if this were still
    // set.
    downloaded = undefined
    if (isRestartWanted) startAgain(nextCommand)
    application.quit()
  }

  application.onAboutToQuit((quit) => {
    if (!downloaded) return
    quit.hold()
    // A second quit during the installation is held too, but joins the running one instead of
    // replacing the folder twice.
    installation ??= install(downloaded.release, downloaded.archive)
  })
  application.onQuitRefused(() => {
    // A later ordinary quit still installs the download, but must not start the application again.
    isRestartWanted = false
  })

  return {
    listen(next) {
      listener = next
    },
    check: () =>
      reportingErrors(async () => {
        const latest = feedUrl === undefined ? undefined : await fetchLatestRelease(feedUrl)
        // Parts compare as numbers, so 1.9.0 is below 1.10.0; an equal version counts as no
        // update.
        found = latest && isVersionBelow(application.version, latest.version) ? latest : undefined
        // With `--without-update=2.1.0` among the arguments, finding 2.1.0 ends as an error, while
        // 2.1.1 is offered as usual.
        if (found && application.arguments.includes(switchWithout(found))) {
          throw new Error(`Version ${found.version} could not be installed`)
        }
        if (found) listener.onUpdateFound(found.version)
        else listener.onNoUpdate()
      }),
    download: () =>
      reportingErrors(async () => {
        if (!found) throw new Error('No update was found')
        // A check that runs during the download may reassign `found`, so the release is kept here.
        const release = found
        const { version, sizeBytes: totalBytes } = release
        const archive = join(folder, `kavrix-${version}.tar.gz`)
        // A crash may have left an earlier release there.
        await rm(folder, { recursive: true, force: true })
        await mkdir(folder, { recursive: true })
        await downloadRelease(release, archive, (downloadedBytes) => {
          const fraction = downloadedBytes / totalBytes
          listener.onDownloadProgress({ fraction, downloadedBytes, totalBytes })
        })
        downloaded = { release, archive }
        listener.onDownloaded(version)
      }),
    installAndRestart() {
      isRestartWanted = true
      application.quit()
    },
  }
}
