/*
 * Drives the update stages by hand, with no network, clock or real updater. createUpdates records
 * what is asked of the updater and hands back its listener and the two timer callbacks, so a test
 * plays the events in the order it wants. Stages that follow a minimum version lookup come after a
 * promise settles and are awaited with reaches; the others are checked directly.
 */
import type { DesktopAppUpdate } from '@kavrix/desktop-bridge'
import { expect, test, vi } from 'vitest'

import { createAppUpdates } from './app-updates.ts'
import type { Updater, UpdaterListener } from './updater.ts'
import { isVersionBelow } from './version-order.ts'

const createUpdates = ({ minimum = '0.0.0', hasOpenExports = false } = {}) => {
  const requests: string[] = []
  const stages: DesktopAppUpdate['stage'][] = []
  // An object, so that a test can open or finish an export after the updates were created.
  const work = { hasOpenExports }
  let events: UpdaterListener | undefined
  let endWait = (): void => {}
  let recheck = (): void => {}
  const updater: Updater = {
    listen: (listener) => {
      events = listener
    },
    // Resolving says only that the request was taken; the test sends the outcome through the
    // listener.
    check: () => Promise.resolve(void requests.push('check')),
    download: () => Promise.resolve(void requests.push('download')),
    installAndRestart: () => void requests.push('install'),
  }
  const updates = createAppUpdates({
    updater,
    currentVersion: '0.1.8',
    minimumVersion: {
      published: () => Promise.resolve(minimum),
      lastPublished: () => Promise.resolve(minimum),
    },
    hasWorkThatARestartWouldLose: () => work.hasOpenExports,
    timers: {
      after: (_milliseconds, run) => {
        // The last callback wins, so after a retry endWait ends the newer wait.
        endWait = run
      },
      every: (_milliseconds, run) => {
        recheck = run
      },
    },
  })
  updates.subscribe(({ stage }) => void stages.push(stage))
  if (!events) throw new Error('Nobody listens to the updater')
  const reaches = (stage: DesktopAppUpdate['stage']) =>
    vi.waitFor(() => expect(updates.current().stage).toBe(stage), 15_000)
  return {
    updates,
    updater: events,
    requests,
    stages,
    work,
    reaches,
    endWait: () => endWait(),
    recheck: () => recheck(),
  }
}

test.each([
  ['0.1.8', '0.2.0', true],
  ['1.10.0', '1.9.9', false],
  ['1.2.3-rc.1', '1.2.3', false],
  ['2', '2.0.0', false],
  ['0.9', '1.0.0', true],
])('the version %s is below %s: %s', (version, minimum, expected) => {
  expect(isVersionBelow(version, minimum)).toBe(expected)
})

test('an unanswered first check opens the application unless it is known to be too old', async () => {
  const current = createUpdates()
  current.updates.start()
  expect(current.updates.current()).toEqual({ stage: 'checking' })
  current.endWait()
  await current.reaches('up-to-date')

  const outdated = createUpdates({ minimum: '0.2.0' })
  outdated.updates.start()
  // With 0.2.0 as the minimum, 0.1.8 is too old, so the failed check holds the application instead
  // of opening it.
  outdated.updater.onError(new Error('no network'))
  await outdated.reaches('failed')
  outdated.updates.retry()
  expect(outdated.updates.current()).toEqual({ stage: 'checking' })
  outdated.updater.onNoUpdate()
  // The wait ends after the answer and finds the stage no longer at checking, so it publishes
  // nothing.
  outdated.endWait()
  expect(outdated.stages).toEqual(['checking', 'failed', 'checking', 'up-to-date'])
})

test('an update found while the person waits installs the moment it arrives', async () => {
  const { updates, updater, requests, reaches } = createUpdates({ minimum: '0.1.9' })
  updates.start()
  updater.onUpdateFound('0.2.0')
  await reaches('downloading')
  // Has no effect: 0.1.8 is below 0.1.9, so the update is required and still installs on arrival.
  updates.continueWithoutWaiting()
  updater.onDownloadProgress({ fraction: 0.5, downloadedBytes: 5, totalBytes: 10 })
  expect(updates.current()).toEqual({
    stage: 'downloading',
    version: '0.2.0',
    fraction: 0.5,
    downloadedBytes: 5,
    totalBytes: 10,
    isRequired: true,
    isInstalledOnArrival: true,
  })
  updater.onDownloaded('0.2.0')
  expect(updates.current()).toEqual({ stage: 'installing', version: '0.2.0' })
  expect(requests).toEqual(['check', 'download', 'install'])
})

test('an update found later waits for a restart that loses no export', async () => {
  const { updates, updater, requests, work, reaches, recheck } = createUpdates()
  updates.start()
  updater.onNoUpdate()
  // The answer ended the start, so the update that this later check finds is not installed on
  // arrival.
  recheck()
  updater.onUpdateFound('0.2.0')
  await reaches('downloading')
  expect(updates.restartToInstall()).toEqual({ kind: 'refused', reason: 'nothing-to-install' })
  updater.onDownloaded('0.2.0')
  expect(updates.current()).toEqual({ stage: 'ready', version: '0.2.0', isRequired: false })

  work.hasOpenExports = true
  expect(updates.restartToInstall()).toEqual({ kind: 'refused', reason: 'export-in-progress' })
  work.hasOpenExports = false
  expect(updates.restartToInstall()).toEqual({ kind: 'restarting' })
  expect(requests).toEqual(['check', 'check', 'download', 'install'])

  // The person answers the closing window with "Stay".
  updates.keepForLater()
  expect(updates.current()).toEqual({ stage: 'ready', version: '0.2.0', isRequired: false })
})

// Both updates are found during the start. With the minimum 0.2.0 the version 0.1.8 needs its
// update, so losing it ends in failed; with 0.0.0 the person can go on.
test.each([
  ['0.2.0', 'failed'],
  ['0.0.0', 'up-to-date'],
] as const)('a failed download with the minimum %s ends in %s', async (minimum, stage) => {
  const { updates, updater, reaches } = createUpdates({ minimum })
  updates.start()
  updater.onUpdateFound('0.3.0')
  await reaches('downloading')
  updater.onError(new Error('connection lost'))
  expect(updates.current()).toEqual({ stage })
})
