/*
 * Runs the system helpers against real files, sockets and programs instead of mocks of them. Each
 * test gets an empty home folder of its own, to which the environment points, so nothing is read
 * from or written to the home of the person who runs it. The folder goes away afterwards, together
 * with the stubbed variables. Locks and listening sockets are not released between tests; they
 * stay apart because every test uses another folder.
 */
import { execFileSync } from 'node:child_process'
import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'

import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { createFolders } from './folders.ts'
import { localeOf } from './locale.ts'
import { registerSchemeHandler } from './scheme-registration.ts'
import { createSingleInstance, handOverToRunningInstance } from './single-instance.ts'
import { createSystemShell } from './system-shell.ts'

let home: string

beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'desktop-shell-home-'))
  vi.stubEnv('HOME', home)
  // Empty counts as unset for the code under test, which then falls back to `.config` and
  // `.local/share` below the new home.
  vi.stubEnv('XDG_CONFIG_HOME', '')
  vi.stubEnv('XDG_DATA_HOME', '')
})

afterEach(() => {
  vi.unstubAllEnvs()
  rmSync(home, { recursive: true })
})

test('finds the folders of the person', () => {
  const pathOf = createFolders('Product', [])
  expect(pathOf('videos')).toBe(join(home, 'Videos'))
  expect(pathOf('user-data')).toBe(join(home, '.config', 'Product'))

  mkdirSync(join(home, '.config'))
  writeFileSync(
    join(home, '.config', 'user-dirs.dirs'),
    '# comment\nXDG_VIDEOS_DIR="$HOME/Vídeos"\nXDG_DOWNLOAD_DIR="/data/downloads"\n',
  )
  // The same `pathOf` as before sees the new file, since nothing is cached.
  expect(pathOf('videos')).toBe(join(home, 'Vídeos'))
  expect(pathOf('downloads')).toBe('/data/downloads')

  // The trailing slash disappears when the path is resolved, which leaves the home folder itself.
  writeFileSync(join(home, '.config', 'user-dirs.dirs'), 'XDG_VIDEOS_DIR="$HOME/"\n')
  expect(() => pathOf('videos')).toThrow('no videos folder')
  expect(createFolders('Product', ['--user-data-dir=/other'])('user-data')).toBe('/other')
})

test.each([
  [{ LANG: 'pt_BR.UTF-8' }, 'pt-BR'],
  [{ LANG: 'en_US.UTF-8', LC_ALL: 'fr' }, 'fr'],
  [{ LANG: 'sr_RS@latin' }, 'sr-RS'],
  [{ LANG: 'C.UTF-8' }, 'en-US'],
  [{}, 'en-US'],
])('reads the language of %o', (environment, locale) => {
  expect(localeOf(environment)).toBe(locale)
})

test('instances meet where only their person can go, however deep the folder lies', async () => {
  // Over 200 characters, more than the address of a Unix socket can hold, so this passes only by
  // way of the short `/proc/self/fd` address.
  const folder = join(home, 'a'.repeat(100), 'b'.repeat(100))
  mkdirSync(folder, { recursive: true })
  const receive = vi.fn<(args: readonly string[]) => void>()
  const acquire = (...args: string[]) =>
    createSingleInstance(folder, receive, () => false).acquire(args)
  expect(await acquire('first')).toBe(true)
  // The lock is already held, even though by this same process, so the second call hands its
  // arguments to the first one's socket.
  expect(await acquire('second')).toBe(false)
  expect(receive.mock.calls).toEqual([[['second']]])

  // The folder is named after the machine, so the test takes whatever name it finds.
  const [meetingPlace = ''] = readdirSync(join(folder, 'instance'))
  expect(statSync(join(folder, 'instance', meetingPlace)).mode & 0o777).toBe(0o700)
})

test('of two starts, one brings up the instance and the other waits to hand its arguments over', async () => {
  const received: (readonly string[])[] = []
  const handOver = (argument: string) => handOverToRunningInstance(home, [argument])
  const starts = [handOver('first'), handOver('second')]
  // No instance listens yet, so the start that gets the starter lock ends first, with false. The
  // other keeps asking until `acquire` below opens the socket.
  expect(await Promise.race(starts)).toBe(false)
  const isLeaving = vi.fn(() => false)
  const instance = createSingleInstance(home, (args) => received.push(args), isLeaving)
  expect(await instance.acquire([])).toBe(true)
  // Either start may win the lock, hence the sorting.
  expect((await Promise.all(starts)).sort()).toEqual([false, true])
  expect(received).toHaveLength(1)

  // An instance on its way out takes nothing, and is asked again.
  isLeaving.mockClear().mockReturnValueOnce(true)
  // The first attempt meets `isLeaving` with true and gets no answer. The starter lock is still
  // held by this process, so the start waits and asks again, which makes two calls in all.
  expect(await handOver('third')).toBe(true)
  expect(isLeaving).toHaveBeenCalledTimes(2)
  expect(received).toHaveLength(2)

  const [meetingPlace = ''] = readdirSync(join(home, 'instance'))
  // Valid JSON, but its item is no string: the message is dropped without an answer and never
  // reaches the receiver.
  const stranger = connect(join(home, 'instance', meetingPlace, 'socket')).end('[{}]')
  expect(await text(stranger)).toBe('')
  expect(received).toHaveLength(2)
})

test('registers a command that the desktop starts with the address', async () => {
  // Blanks, both kinds of quotes, a dollar sign and a letter beyond ASCII must all come through
  // the launcher's shell quoting unchanged.
  const report = join(home, `Ärzte's "report" for $5`)
  const script = join(home, 'write-report.cjs')
  writeFileSync(script, "require('fs').writeFileSync(process.argv[2], process.argv[3])")
  const registration = {
    scheme: 'example-test',
    productName: 'Test product',
    icon: '/icon.png',
    windowClass: 'Test',
  }
  // The launcher adds the address after the command's own arguments, so the script finds the
  // report's path in `argv[2]` and the address in `argv[3]`.
  await registerSchemeHandler({ ...registration, command: [process.execPath, script, report] })
  vi.stubEnv('DISPLAY', ':0')
  execFileSync('xdg-open', ['example-test://auth?code=1&more=2'])
  expect(readFileSync(report, 'utf8')).toBe('example-test://auth?code=1&more=2')

  const oddFolder = join(home, 'a "b" $c\\d 100%')
  vi.stubEnv('XDG_DATA_HOME', oddFolder)
  await registerSchemeHandler({ ...registration, command: [process.execPath] })
  const entry = join(oddFolder, 'applications', 'test-product-example-test.desktop')
  const text = readFileSync(entry, 'utf8')
  // Two layers of escapes: `"` becomes `\"` and then `\\"`, a single backslash ends as four, and
  // `%` is doubled.
  expect(text).toContain(
    String.raw`/a \\"b\\" \\$c\\\\d 100%%/applications/test-product-example-test.sh" %u`,
  )
  expect(text).toContain('\nIcon=/icon.png\nStartupWMClass=Test\n')
})

test('opens links for the superuser as well, whom the usual browser refuses', async () => {
  const report = join(home, 'report')
  // Stands first on the `PATH`, so that the usual opener fails at once with a status that can be
  // recognised.
  writeFileSync(join(home, 'xdg-open'), '#!/bin/sh\nexit 3', { mode: 0o755 })
  writeFileSync(join(home, 'chromium'), `#!/bin/sh\necho "$@" > ${report}`, { mode: 0o755 })
  vi.stubEnv('PATH', `${home}:${process.env.PATH}`)
  const opening = createSystemShell().openExternal('https://outside.test/')
  // Only the superuser gets the second attempt with the browser; for others the opener's own error
  // comes back.
  if (process.getuid?.() === 0) {
    await opening
    expect(readFileSync(report, 'utf8')).toBe('--no-sandbox https://outside.test/\n')
  } else {
    await expect(opening).rejects.toThrow('xdg-open ended with status 3')
  }
})
