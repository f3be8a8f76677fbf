/*
 * Builds the updates of the installed application from the real updater, minimum version and
 * timers, with their files under the user data folder. The updates object exists everywhere, but
 * checks begin only where canUpdateItself holds.
 */
import { join } from 'node:path'

import type { Application } from '@kavrix/desktop-shell'

import { type AppUpdates, createAppUpdates } from './app-updates.ts'
import { createMinimumVersion } from './minimum-version.ts'
import { createShellUpdater } from './shell-updater.ts'
import { processTimers } from './timers.ts'

export type InstalledAppUpdates = {
  updates: AppUpdates
  startWhereTheAppCanUpdateItself(): void
}

export const createInstalledAppUpdates = (options: {
  application: Application
  isMacBuildSigned: boolean
  hasWorkThatARestartWouldLose(): boolean
  addresses: { minimumVersionUrl: string; updateFeedUrl?: string | undefined }
}): InstalledAppUpdates => {
  const { application, isMacBuildSigned, hasWorkThatARestartWouldLose, addresses } = options
  const userData = application.pathOf('user-data')
  // The command repeats how this process was started: the executable, Node's own flags, then the
  // arguments without argv[0], which is the executable again.
  const updates = createAppUpdates({
    updater: createShellUpdater({
      application,
      feedUrl: addresses.updateFeedUrl,
      folder: join(userData, 'updates'),
      command: [process.execPath, ...process.execArgv, ...process.argv.slice(1)],
    }),
    currentVersion: application.version,
    minimumVersion: createMinimumVersion({
      url: addresses.minimumVersionUrl,
      rememberedPath: join(userData, 'minimum-version.json'),
    }),
    hasWorkThatARestartWouldLose,
    timers: processTimers,
  })
  // Without this a refused quit would leave the stage at installing.
  application.onQuitRefused(() => updates.keepForLater())

  // A packaged application on Linux can; a packaged one on macOS only with a signed build.
  const canUpdateItself =
    application.isPackaged && (process.platform !== 'darwin' || isMacBuildSigned)
  return {
    updates,
    startWhereTheAppCanUpdateItself() {
      if (canUpdateItself) updates.start()
    },
  }
}
