/*
 * Runs the yt-dlp installer against a local release host, a temporary folder and a clock that the
 * tests move by hand. What one run leaves to the next is only what lies in the folder, because
 * each run gets a binary object of its own. The tests judge by the files, by the requests that the
 * host has received and by the warnings.
 */
import { once } from 'node:events'
import { access, mkdir, readdir, readFile, stat, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'

import type { YtDlpInstallOptions } from '@kavrix/desktop-media'
import { startYtDlpReleaseHost, temporaryFolder } from '@kavrix/desktop-media/testing'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'

import { createYtDlpBinary } from './yt-dlp-binary.ts'

const HOUR_MS = 60 * 60 * 1000
const START = Date.parse('2026-12-01T12:00:00.000Z')
const LOOKUP = '/repos/yt-dlp/yt-dlp/releases/latest'

/**
 * One spy serves the whole file, so its calls are cleared before each test; otherwise the counts
 * of warnings would add up.
 */
const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
beforeEach(() => {
  warn.mockClear()
})

const open = async () => {
  const host = await startYtDlpReleaseHost({ tag: '2026.11.30', program: 'first program' })
  onTestFinished(() => host.close())
  const dir = join(await temporaryFolder(), 'bin')
  const clock = { hours: 0 }
  const options: YtDlpInstallOptions = {
    dir,
    platform: 'linux',
    arch: 'x64',
    codeHostUrl: host.url,
    fetch,
    // Reads the clock at each call, so setting `clock.hours` moves the time for runs that come
    // later.
    now: () => new Date(START + clock.hours * HOUR_MS),
  }
  /** Each call is the first download of another run. */
  const pathInNewRun = (changes = {}) => createYtDlpBinary({ ...options, ...changes }).path()
  const textOf = (name: string) => readFile(join(dir, name), 'utf8')
  return { host, dir, clock, options, pathInNewRun, textOf }
}

test('the first downloads of a run share one verified install', async () => {
  const { host, dir, options, textOf } = await open()
  const binary = createYtDlpBinary(options)
  // None of the three calls waits for another, so the single lookup below shows that they share
  // one preparation.
  const paths = await Promise.all([binary.path(), binary.path(), binary.path()])
  expect(new Set(paths)).toEqual(new Set([join(dir, 'yt-dlp')]))
  expect(host.requests.filter((path) => path === LOOKUP)).toHaveLength(1)
  // The mask drops the file type from the mode and leaves the permissions.
  expect((await stat(paths[0]!)).mode & 0o777).toBe(0o755)
  expect(await textOf('yt-dlp')).toBe('first program')
  expect(await textOf('yt-dlp-version.json')).toBe(
    '{"version":"2026.11.30","installedAt":"2026-12-01T12:00:00.000Z"}',
  )
  // The program and its version record. A fresh install writes no check file, as its own time
  // counts as the last check.
  expect(await readdir(dir)).toHaveLength(2)
})

test('a newer release is looked for once a day', async () => {
  const { host, clock, pathInNewRun, textOf } = await open()
  await pathInNewRun()
  const asked = host.requests.length

  clock.hours = 23
  await pathInNewRun()
  // After 23 hours not even a lookup goes out.
  expect(host.requests).toHaveLength(asked)

  clock.hours = 24
  await pathInNewRun()
  // Exactly 24 hours is already due. The release is still the same, so the lookup is the only
  // request and nothing is downloaded.
  expect(host.requests.slice(asked)).toEqual([LOOKUP])
  expect(await textOf('yt-dlp-update-check.json')).toBe('{"checkedAt":"2026-12-02T12:00:00.000Z"}')

  host.release = { tag: '2026.12.02', program: 'second program' }
  // The last check was at hour 24, so hour 47 is 23 hours later and too early, while hour 48 is
  // due.
  clock.hours = 47
  await pathInNewRun()
  expect(await textOf('yt-dlp')).toBe('first program')
  clock.hours = 48
  await pathInNewRun()
  expect(await textOf('yt-dlp')).toBe('second program')
  expect(await textOf('yt-dlp-version.json')).toContain('"2026.12.02"')
})

test('a program that is not the published one is never installed', async () => {
  const { host, dir, options } = await open()
  // The digest does not belong to this program, so the install has to refuse it.
  host.release = { tag: '1', program: 'changed on the way', digest: 'a'.repeat(64) }
  const binary = createYtDlpBinary(options)
  const failure = { code: 'yt-dlp-release-unavailable' }
  await expect(binary.path()).rejects.toMatchObject(failure)
  // The folder itself is missing, so the refused program left nothing on disk.
  await expect(access(dir)).rejects.toThrow()

  host.release = { tag: '1', program: 'honest', digest: '' }
  // This is the same binary object as before: a failed preparation is not kept, so each call tries
  // again.
  await expect(binary.path()).rejects.toMatchObject(failure)
  host.release = { tag: '1', program: 'honest' }
  expect(await binary.path()).toBe(join(dir, 'yt-dlp'))
})

test('an update that fails leaves the installed program in use', async () => {
  const { host, clock, pathInNewRun, textOf } = await open()
  await pathInNewRun()
  clock.hours = 30
  host.release = { tag: '2', program: 'second program', status: 403 }
  const message = 'yt-dlp could not be updated; the installed version stays'
  await pathInNewRun()
  expect(warn).toHaveBeenCalledExactlyOnceWith(message, expect.any(Error))
  expect(await textOf('yt-dlp')).toBe('first program')

  // The failure recorded no check, so the next run asks again although the clock still stands at
  // hour 30.
  host.release = { tag: '2', program: 'second program' }
  await pathInNewRun()
  expect(await textOf('yt-dlp')).toBe('second program')
})

test('a code host that never answers does not hold up the installed program', async () => {
  const { dir, clock, pathInNewRun } = await open()
  await pathInNewRun()
  clock.hours = 30
  const silentHost = createServer(() => {}).listen(0, '127.0.0.1')
  // Closing alone would wait for connections that are still open, and this server never answers
  // any.
  onTestFinished(() => void silentHost.close().closeAllConnections())
  await once(silentHost, 'listening')
  const { port } = silentHost.address() as AddressInfo
  // A deadline made with `AbortSignal.timeout` has passed from the start, so the test need not
  // wait for a real one.
  const timeIsUp = vi.spyOn(AbortSignal, 'timeout').mockReturnValue(AbortSignal.abort())
  onTestFinished(() => timeIsUp.mockRestore())
  const path = await pathInNewRun({ codeHostUrl: `http://127.0.0.1:${port}` })
  expect(path).toBe(join(dir, 'yt-dlp'))
  expect(warn).toHaveBeenCalledOnce()
})

test('a damaged check file holds updates up for one run only', async () => {
  const { host, dir, clock, pathInNewRun, textOf } = await open()
  await pathInNewRun()
  await writeFile(join(dir, 'yt-dlp-update-check.json'), '{"checkedAt":"yester')
  host.release = { tag: '2', program: 'second program' }
  // The first run fails on the cut-off JSON, removes the file and warns. The second finds no
  // check, falls back on the install 30 hours ago and updates.
  clock.hours = 30
  await pathInNewRun()
  expect(await textOf('yt-dlp')).toBe('first program')
  expect(warn).toHaveBeenCalledOnce()
  await pathInNewRun()
  expect(await textOf('yt-dlp')).toBe('second program')
})

test('a program of unknown version is installed again', async () => {
  const { dir, pathInNewRun, textOf } = await open()
  // A program file alone does not count as installed: its version record has to be readable too.
  await mkdir(dir)
  await writeFile(join(dir, 'yt-dlp'), 'half a program')
  await writeFile(join(dir, 'yt-dlp-version.json'), 'no JSON')
  await pathInNewRun()
  expect(await textOf('yt-dlp')).toBe('first program')
})

test('each platform gets its own program, or a reason', async () => {
  const { host, pathInNewRun } = await open()
  const other = pathInNewRun({ arch: 'riscv64' })
  await expect(other).rejects.toThrow('yt-dlp has no release asset for linux-riscv64')
  const mac = pathInNewRun({ platform: 'darwin' })
  await expect(mac).rejects.toThrow('yt-dlp 2026.11.30 has no asset yt-dlp_macos')
  // Both runs fail before any program is downloaded, so the host has seen lookups alone.
  expect(host.requests).toEqual([LOOKUP, LOOKUP])
})
