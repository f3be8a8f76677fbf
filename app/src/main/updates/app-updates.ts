/*
 * Decides what happens about a newer version and tells it as one stage that listeners follow. A
 * start goes to checking, then to up-to-date or downloading; a finished download becomes ready or
 * goes straight to installing, and failed waits for a retry. Updater events and the methods both
 * move the stage through publish, and they look at the current stage first where a call may come
 * late. The flag isStartingUp tells an update that the person waits for from one that a later
 * check finds.
 */
import type { DesktopAppUpdate, DesktopUpdateRestart } from '@kavrix/desktop-bridge'

import type { MinimumVersion } from './minimum-version.ts'
import type { Timers } from './timers.ts'
import type { Updater } from './updater.ts'
import { isVersionBelow } from './version-order.ts'

const STARTUP_CHECK_LIMIT_MILLISECONDS = 5_000
const RECHECK_INTERVAL_MILLISECONDS = 4 * 60 * 60 * 1_000

export type AppUpdates = {
  current(): DesktopAppUpdate
  subscribe(listener: (update: DesktopAppUpdate) => void): () => void
  start(): void
  continueWithoutWaiting(): void
  retry(): void
  restartToInstall(): DesktopUpdateRestart
  /** The quit that was to install an update will not happen: it waits for a restart again. */
  keepForLater(): void
}

export type AppUpdatesPorts = {
  updater: Updater
  currentVersion: string
  minimumVersion: MinimumVersion
  hasWorkThatARestartWouldLose(): boolean
  timers: Timers
}

type ReadyUpdate = Extract<DesktopAppUpdate, { stage: 'ready' }>

const NOT_AWAITED = { isRequired: false, isInstalledOnArrival: false }

export const createAppUpdates = (ports: AppUpdatesPorts): AppUpdates => {
  const { updater, currentVersion, minimumVersion, hasWorkThatARestartWouldLose, timers } = ports
  const listeners = new Set<(update: DesktopAppUpdate) => void>()
  // Reads up-to-date until start() runs, so an application that never starts its updates is not
  // held.
  let update: DesktopAppUpdate = { stage: 'up-to-date' }
  let beingInstalled: ReadyUpdate | undefined
  /** A check that the person waits for is open; an update found now installs on arrival. */
  let isStartingUp = false

  const publish = (next: DesktopAppUpdate): void => {
    // Set before the listeners run, so current() inside one agrees with what it was given.
    update = next
    for (const listener of listeners) listener(next)
  }

  const attempt = (request: () => Promise<void>): void => {
    request().catch((error: unknown) => {
      console.error('The update request failed; the updater reports the reason', error)
    })
  }

  const openOrHoldAfterUnansweredCheck = async (): Promise<void> => {
    isStartingUp = false
    if (update.stage !== 'checking') return
    // Asks for the remembered version, not the published one. The stage is looked at again
    // afterwards, because an event may have moved it meanwhile. The version 0.1.8 with a
    // remembered 0.2.0 ends in failed.
    const isTooOld = isVersionBelow(currentVersion, await minimumVersion.lastPublished())
    if (update.stage === 'checking') publish({ stage: isTooOld ? 'failed' : 'up-to-date' })
  }

  const checkWhileThePersonWaits = (): void => {
    // Must be set before the check, as a found update reads it.
    isStartingUp = true
    publish({ stage: 'checking' })
    attempt(() => updater.check())
    timers.after(STARTUP_CHECK_LIMIT_MILLISECONDS, () => attempt(openOrHoldAfterUnansweredCheck))
  }

  const install = (ready: ReadyUpdate): void => {
    // Kept so that keepForLater can publish it again if the quit does not happen.
    beingInstalled = ready
    publish({ stage: 'installing', version: ready.version })
    updater.installAndRestart()
  }

  const downloadFound = async (version: string): Promise<void> => {
    // Read before the await: the start-up limit may pass and clear the flag while the minimum
    // version is looked up.
    const isInstalledOnArrival = isStartingUp
    isStartingUp = false
    const isRequired = isVersionBelow(currentVersion, await minimumVersion.published())
    const nothingYet = { fraction: 0, downloadedBytes: 0, totalBytes: 0 }
    // Comes before the download, since progress is dropped in any stage but downloading.
    publish({ stage: 'downloading', version, ...nothingYet, isRequired, isInstalledOnArrival })
    await updater.download()
  }

  updater.listen({
    onUpdateFound: (version) => attempt(() => downloadFound(version)),
    onNoUpdate() {
      isStartingUp = false
      if (update.stage === 'checking') publish({ stage: 'up-to-date' })
    },
    onDownloadProgress(progress) {
      if (update.stage === 'downloading') publish({ ...update, ...progress })
    },
    onDownloaded(version) {
      const { isRequired, isInstalledOnArrival } =
        update.stage === 'downloading' ? update : NOT_AWAITED
      const ready: ReadyUpdate = { stage: 'ready', version, isRequired }
      if (isInstalledOnArrival && !hasWorkThatARestartWouldLose()) install(ready)
      else publish(ready)
    },
    onError(error) {
      console.error('Could not update Kavrix', error)
      // The stage is still checking when this returns, so the next line ends the handler.
      if (update.stage === 'checking') attempt(openOrHoldAfterUnansweredCheck)
      if (update.stage !== 'downloading') return
      const isMissed = update.isRequired && update.isInstalledOnArrival
      // The stage up-to-date lets the recheck try again later; failed would wait for retry().
      publish({ stage: isMissed ? 'failed' : 'up-to-date' })
    },
  })

  return {
    current: () => update,
    subscribe(listener) {
      listeners.add(listener)
      return () => {
        listeners.delete(listener)
      }
    },
    start() {
      checkWhileThePersonWaits()
      timers.every(RECHECK_INTERVAL_MILLISECONDS, () => {
        // Publishes no checking stage and does not set isStartingUp, so the person notices nothing
        // until an update is found. One that is ready or on its way is not looked for again.
        if (update.stage === 'up-to-date') attempt(() => updater.check())
      })
    },
    continueWithoutWaiting() {
      if (update.stage !== 'downloading' || update.isRequired) return
      publish({ ...update, isInstalledOnArrival: false })
    },
    retry() {
      if (update.stage === 'failed') checkWhileThePersonWaits()
    },
    restartToInstall() {
      if (update.stage !== 'ready') return { kind: 'refused', reason: 'nothing-to-install' }
      if (hasWorkThatARestartWouldLose()) return { kind: 'refused', reason: 'export-in-progress' }
      install(update)
      return { kind: 'restarting' }
    },
    keepForLater() {
      if (update.stage === 'installing' && beingInstalled) publish(beingInstalled)
    },
  }
}
