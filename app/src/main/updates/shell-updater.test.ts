/*
 * Runs the updater against a local HTTP server with real folders and archives, while the platform
 * is faked. Each test gets its own folder and server, and publishRelease puts an installed
 * application and a newer release there. A test then goes through check, download, install and
 * quit as far as it needs, and looks at the events, the folders and the recorded restarts. The
 * last test tries the minimum version in the same surroundings.
 */
import { execFileSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { createServer, type Server } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { createFakePlatform } from '../testing/fake-platform.ts'
import { createMinimumVersion } from './minimum-version.ts'
import { createShellUpdater } from './shell-updater.ts'

let folder: string
let server: Server
let address: string
/**
 * Content by request path; a path that is not set answers 404.
 */
let served: Map<string, Buffer | string>

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kavrix-updates-'))
  served = new Map()
  server = createServer((request, response) => {
    const content = served.get(request.url ?? '')
    response.writeHead(content === undefined ? 404 : 200).end(content)
  })
  // Port 0 lets the system choose a free one, which address() reports only once the server
  // listens.
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  const bound = server.address()
  if (!bound || typeof bound === 'string') throw new Error('no port')
  address = `http://127.0.0.1:${bound.port}`
})

afterEach(async () => {
  // Connections that fetch kept alive could otherwise keep the server from closing.
  server.closeAllConnections()
  server.close()
  await rm(folder, { recursive: true })
})

/** An installed application and a feed that offers the next version of it. */
const publishRelease = async ({ isDamaged = false, isArchive = true } = {}) => {
  const installed = join(folder, 'installed')
  const next = join(folder, 'next')
  await Promise.all([installed, next].map((path) => mkdir(path)))
  await writeFile(join(installed, 'old.js'), 'old')
  await writeFile(join(next, 'main.js'), 'new')
  // Packs what lies in the next folder, not the folder itself, because the archive is unpacked
  // straight into the application's new folder. Without an encoding the output is a buffer.
  const archive = isArchive
    ? execFileSync('tar', ['-czf', '-', '-C', next, '.'])
    : Buffer.from('no archive')
  const sha256 = createHash('sha256').update(archive).digest('hex')
  const release = { version: '0.2.0', url: `${address}/release`, sizeBytes: archive.length, sha256 }
  served.set('/feed', JSON.stringify(release))
  // Zeros of the same length pass the size check, so the digest is what rejects them.
  served.set('/release', isDamaged ? Buffer.alloc(archive.length) : archive)

  // The test keeps this array and can fill it later, so the same updater sees the arguments of the
  // next start.
  const ownArguments: string[] = []
  const fake = createFakePlatform({ folder: installed, arguments: ownArguments })
  const restarted: (readonly string[])[] = []
  const updater = createShellUpdater({
    application: fake.platform.application,
    feedUrl: `${address}/feed`,
    folder: join(folder, 'updates'),
    command: ['kavrix'],
    // Records the command, so no process is started.
    startAgain: (command) => void restarted.push(command),
  })
  const events: string[] = []
  updater.listen({
    onUpdateFound: (version) => void events.push(`found ${version}`),
    onNoUpdate: () => void events.push('none'),
    onDownloadProgress: ({ fraction }) => void events.push(`at ${fraction}`),
    onDownloaded: (version) => void events.push(`downloaded ${version}`),
    onError: (error) => void events.push(String(error)),
  })
  return { ...fake, installed, updater, restarted, events, ownArguments }
}

test('replaces the application while it quits, then starts it again', async () => {
  const { updater, events, installed, restarted, log, beginQuit } = await publishRelease()
  const downloads = join(folder, 'updates')
  await mkdir(downloads)
  await writeFile(join(downloads, 'kavrix-0.1.9.tar.gz'), 'left by a crash')
  await updater.check()
  await updater.download()
  // The archive left from 0.1.9 is gone, and no partial file remains.
  expect(await readdir(downloads)).toEqual(['kavrix-0.2.0.tar.gz'])
  expect(events[0]).toBe('found 0.2.0')
  expect(events.slice(-2)).toEqual(['at 1', 'downloaded 0.2.0'])

  updater.installAndRestart()
  // Asking to install only requests a quit; the folder is replaced when the quit begins.
  expect(log).toEqual(['quit'])
  const hold = vi.fn<() => void>()
  beginQuit({ hold })
  // The first quit is held while the application is replaced, then asked for again; the second
  // passes without a hold.
  await vi.waitFor(() => expect(log).toEqual(['quit', 'quit']), 20_000)
  beginQuit({ hold })
  expect(hold).toHaveBeenCalledTimes(1)
  expect(await readdir(installed)).toEqual(['main.js'])
  expect(await readFile(join(installed, 'main.js'), 'utf8')).toBe('new')
  expect(restarted).toEqual([['kavrix']])
})

test('never installs an archive that is not the announced one', async () => {
  const { updater, events, beginQuit } = await publishRelease({ isDamaged: true })
  await updater.check()
  await expect(updater.download()).rejects.toThrow('is not the release that was announced')
  expect(events.at(-1)).toContain('is not the release that was announced')
  const hold = vi.fn<() => void>()
  beginQuit({ hold })
  // No download was completed, so the quit has nothing to wait for.
  expect(hold).not.toHaveBeenCalled()
  expect(await readdir(join(folder, 'updates'))).toEqual([])
})

// The archive's size and digest match the feed, so the download succeeds and only unpacking fails.
test('an update that cannot be installed is not tried again by the start that follows', async () => {
  const application = await publishRelease({ isArchive: false })
  const { updater, installed, restarted, ownArguments, events } = application
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  await updater.check()
  await updater.download()
  updater.installAndRestart()
  application.beginQuit({ hold: () => {} })
  await vi.waitFor(() => expect(restarted).toEqual([['kavrix', expect.any(String)]]), 20_000)
  expect(await readdir(installed)).toEqual(['old.js'])
  expect(await readdir(folder)).not.toContain('installed.next')

  // Plays the next start: the extra argument of the restart command makes check() refuse this
  // version.
  ownArguments.push(...restarted[0]!)
  await expect(updater.check()).rejects.toThrow('Version 0.2.0 could not be installed')
  expect(events.at(-1)).toContain('could not be installed')
})

test('keeps the last published minimum version for when none can be read', async () => {
  const rememberedPath = join(folder, 'minimum-version.json')
  const minimumVersion = createMinimumVersion({ url: `${address}/minimum`, rememberedPath })
  // A 404 and no remembered file give 0.0.0.
  await expect(minimumVersion.published()).resolves.toBe('0.0.0')
  served.set('/minimum', '{"minimumVersion":"0.1.9","note":"ignored"}')
  await expect(minimumVersion.published()).resolves.toBe('0.1.9')
  // The version 1.2 fails the schema, so the remembered 0.1.9 answers and the file stays as it
  // was.
  served.set('/minimum', '{"minimumVersion":"1.2"}')
  await expect(minimumVersion.published()).resolves.toBe('0.1.9')
  expect(await readFile(rememberedPath, 'utf8')).toBe('{\n\t"minimumVersion": "0.1.9"\n}')
  await writeFile(rememberedPath, 'damaged')
  await expect(minimumVersion.lastPublished()).resolves.toBe('0.0.0')
})
