/*
 * Runs the whole start of the main process against a fake platform and a fresh temporary folder
 * for each case. The helper start wires them together and returns the fake's records with the
 * promise of the start, which is usually awaited before windows, channels or the log are looked
 * at. Covered are the order of registration, the single instance, deep links, the removal of
 * unfinished exports and a failing start.
 */
import { mkdir, mkdtemp, readdir, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import type { Application, WindowOptions } from '@kavrix/desktop-shell'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { IPC_CHANNELS } from '../shared/ipc-channels.ts'
import { desktopConfig } from './desktop-config.ts'
import { outsideAddresses } from './outside-addresses.ts'
import { startMainProcess } from './start-up.ts'
import { createFakePlatform } from './testing/fake-platform.ts'

/**
 * On these channels the main process sends and the page listens, so no handler answers them.
 */
const EVENT_CHANNELS: string[] = [
  IPC_CHANNELS.mediaProcessing,
  IPC_CHANNELS.authHandoff,
  IPC_CHANNELS.youtubeProgress,
  IPC_CHANNELS.twitchProgress,
  IPC_CHANNELS.updatesChange,
]

let folder: string
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kavrix-start-'))
  // The fake's pathOf joins a name to the temporary folder, so this is where exports to the
  // downloads end up.
  await mkdir(join(folder, 'downloads'))
})
afterEach(() => rm(folder, { recursive: true }))

const start = (settings: Partial<Application> = {}, onOpenWindow = () => {}) => {
  const fake = createFakePlatform({ pathOf: (name) => join(folder, name), ...settings })
  // Runs the hook before the window exists, to catch what is registered by then.
  const openWindow = (options: WindowOptions) => {
    onOpenWindow()
    return fake.platform.openWindow(options)
  }
  const started = startMainProcess(
    { ...fake.platform, openWindow },
    {
      config: desktopConfig({}),
      addresses: outsideAddresses({}),
      entryScript: '/application/dist/main.js',
      bridgeScript: '/application/dist/bridge.js',
    },
  )
  return { ...fake, started }
}

test('answers every channel before the window opens', async () => {
  const answered: string[] = []
  const { started, handlers, answers, schemes, privileged } = start({}, () => {
    answered.push(...handlers.keys(), ...answers.keys(), ...schemes.keys())
  })
  await started
  const requests = Object.values(IPC_CHANNELS).filter((name) => !EVENT_CHANNELS.includes(name))
  expect(answered.sort()).toEqual([...requests, 'app', 'kvmedia'].sort())
  expect(privileged).toEqual([
    { scheme: 'app', bypassesContentSecurityPolicy: false },
    { scheme: 'kvmedia', bypassesContentSecurityPolicy: true },
  ])
})

test('a second instance ends without a window', async () => {
  const second = start({ requestSingleInstanceLock: () => Promise.resolve(false) })
  await second.started
  expect([second.log, second.windows, second.handlers.size]).toEqual([['quit'], [], 0])
})

test('a link of the first start, and then one of a second, reach the page', async () => {
  const first = start({ arguments: ['/usr/bin/kavrix', 'kavrix://auth?code=1'] })
  await first.started
  const [window] = first.windows
  expect(window?.sent).toEqual([])
  // The link is held back until the page has finished loading.
  window?.finishLoading()
  expect(window?.sent).toEqual([{ channel: 'auth:handoff', payload: '1' }])

  const focusCount = () => window?.history.filter((entry) => entry === 'focus').length ?? 0
  // The first start may already have asked for focus, so only an increase counts.
  const before = focusCount()
  first.startSecondInstance(['/usr/bin/kavrix', 'kavrix://auth?code=2'])
  await vi.waitFor(() => expect(window?.sent).toHaveLength(2), 15_000)
  expect(focusCount()).toBeGreaterThan(before)
  expect(first.windows).toHaveLength(1)
})

test('a start that comes while the services start waits for them', async () => {
  const ready = Promise.withResolvers<void>()
  const first = start({ whenReady: () => ready.promise })
  await Promise.resolve()
  first.startSecondInstance(['kavrix://auth?code=3'])
  // Gives pending promises a turn, so that a window opened too early would show.
  await new Promise(setImmediate)
  expect(first.windows).toEqual([])
  ready.resolve()
  await first.started
  first.windows[0]?.finishLoading()
  await vi.waitFor(() => expect(first.windows[0]?.sent).toHaveLength(1), 15_000)
  expect(first.windows).toHaveLength(1)
})

test('quitting first removes what was not exported to its end', async () => {
  const { started, request, beginQuit, log } = start()
  await started
  await request('export:create-in-downloads', ['one.mp4'])
  await request('export:create-in-downloads', ['two.mp4'])
  const hold = vi.fn<() => void>()
  beginQuit({ hold })
  await vi.waitFor(() => expect(log).toEqual(['quit']), 20_000)
  // Now that the clean-up is done, a second quit must pass without being held.
  beginQuit({ hold })
  expect(hold).toHaveBeenCalledTimes(1)
  expect(await readdir(join(folder, 'downloads'))).toEqual([])
})

test('a page that is loaded anew leaves no half of a video behind', async () => {
  const { started, request, windows } = start()
  await started
  await request('export:create-in-downloads', ['one.mp4'])
  windows[0]!.replacePage()
  // Polled, since replacing the page returns nothing that tells when the removal is done.
  await expect.poll(() => readdir(join(folder, 'downloads'))).toEqual([])
})

test('a start that fails ends with a failure status', async () => {
  // The start resolves even though whenReady rejects: the failure shows in the exit status.
  const { started, log } = start({ whenReady: () => Promise.reject(new Error('no display')) })
  await started
  expect(log).toEqual(['exit 1'])
})
