/*
 * Drives the media and export channels through a fake platform, so each request passes the same
 * sender and argument checks as in the app. Marked files, recordings and exports work on a real
 * temporary folder, while the registry and the conversion are stubs that echo paths. The tests
 * queue the answers of dialogs beforehand and then look at what was sent, asked, suggested or
 * written.
 */
import { mkdtemp, readFile, readdir, rm, writeFile } from 'node:fs/promises'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'

import type { DesktopMediaFile } from '@kavrix/desktop-bridge'
import { FfmpegFailedError } from '@kavrix/desktop-media'
import { PageFile } from '@kavrix/desktop-shell'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { createExportFiles, createMarkedFiles, createRecordings } from '../media-library/index.ts'
import { createFakePlatform } from '../testing/fake-platform.ts'
import { registerExportIpc } from './export-ipc.ts'
import { createIpcContext } from './ipc-context.ts'
import { registerMediaIpc } from './media-ipc.ts'

const HASH = '0123456789abcdef0123456789abcdef'

let folder: string
// Each test gets a folder of its own, so names that one test takes can't change the numbering or
// the listings of another.
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kavrix-ipc-'))
})
afterEach(() => rm(folder, { recursive: true }))

/**
 * Each call builds new services over the same folder. Calling it twice in one test therefore acts
 * as a restart: only what was written to disk carries over.
 */
const startMediaChannels = () => {
  const fake = createFakePlatform()
  const forgotten: string[] = []
  const abandoned: string[] = []
  registerMediaIpc(
    createIpcContext(fake.platform),
    {
      registry: {
        // Echoes the paths it is given, so an answer shows what the conversion step handed to the
        // registry.
        register: (paths) => Promise.resolve(paths.map((path) => ({ path }) as DesktopMediaFile)),
        locate: () => Promise.resolve(null),
        originOfUploadCopy: () => Promise.resolve(null),
        list: () => Promise.resolve([]),
        forget: (hash) => Promise.resolve(void forgotten.push(hash)),
      },
      markedFiles: createMarkedFiles(join(folder, 'marked-files.json')),
      uploadSources: {
        uploadSource: () => Promise.reject(new Error('not asked')),
        cancel: () => {},
        cancelAll: () => {},
      },
    },
    {
      // Two paths stand for failures, one of a plain kind and one with the message of a full disk.
      // Others report progress once and come back with ".mp4" appended, which makes them look
      // converted.
      prepare: (paths, report) => {
        if (paths.includes('/videos/damaged.mov')) return Promise.reject(new Error('no movie'))
        if (paths.includes('/videos/huge.mov')) {
          const lastWords = 'Error writing trailer of huge.mov: No space left on device'
          return Promise.reject(new FfmpegFailedError(1, lastWords))
        }
        for (const path of paths) {
          // The stage has to be "registering", since progress for marked files is dropped in the
          // other stages.
          report({ path, name: 'clip.mov', fraction: 0.5, stage: 'registering' })
        }
        return Promise.resolve(paths.map((path) => `${path}.mp4`))
      },
      stopWaiting: (path) => void abandoned.push(path),
    },
    createRecordings(folder),
  )
  return { ...fake, forgotten, abandoned }
}

test('registers what the editor can play, and reports progress to the asking window alone', async () => {
  const fake = startMediaChannels()
  // The second window asks for nothing; it is there to show that progress isn't broadcast.
  const [asking, other] = [0, 1].map(() => fake.platform.openWindow({} as never))
  await Promise.all([asking, other])
  const [window] = fake.windows

  // No files are queued for the dialog yet, so this pick behaves as one that was cancelled.
  await expect(fake.request('media:pick', [['video', 'gif']], { window })).resolves.toEqual([])
  fake.replies.files.push(['/videos/clip.mov'])
  await expect(fake.request('media:pick', [['video']], { window })).resolves.toEqual([
    { path: '/videos/clip.mov.mp4', sourceName: 'clip.mov' },
  ])
  expect(fake.windows.map(({ sent }) => sent.length)).toEqual([1, 0])
  const marks = await fake.request('media:mark', [[new PageFile('/videos/clip.mov')]])
  await fake.request('media:register', [marks], { window })
  // Progress for a marked file carries its mark, which is how the page matches it to the file that
  // it sent.
  expect(window?.sent[1]?.payload).toMatchObject({ mark: (marks as string[])[0], fraction: 0.5 })
  window?.destroy()
  // The work goes on for a destroyed window, but nothing more is sent to it, so the count stays at
  // 2.
  await fake.request('media:register', [marks], { window })
  expect(window?.sent).toHaveLength(2)
})

test('a page reaches no file but those that it was given, and these also after a restart', async () => {
  const { request } = startMediaChannels()
  const path = '/videos/clip.mov'
  // Neither a path as text nor an object shaped like a file will do: marking needs a real
  // PageFile, and registering needs a UUID.
  for (const forged of [path, { path }]) {
    await expect(request('media:mark', [[forged]])).rejects.toThrow()
    await expect(request('media:register', [[forged]])).rejects.toThrow()
  }
  const unknown = crypto.randomUUID()
  const [mark, ofMemory] = (await request('media:mark', [
    [new PageFile(path), new PageFile('')],
  ])) as string[]
  expect(ofMemory).toBe('')

  const restarted = startMediaChannels()
  // One unknown mark rejects the whole call before anything is prepared. The known mark isn't used
  // up by that, as the next request shows.
  await expect(restarted.request('media:register', [[mark, unknown]])).rejects.toThrow('No file')
  await expect(restarted.request('media:register', [[mark]])).resolves.toEqual([
    { path: `${path}.mp4` },
  ])
  // An unknown mark is ignored here instead of rejected, and only the known one reaches
  // stopWaiting.
  await restarted.request('media:stop-waiting', [unknown])
  await restarted.request('media:stop-waiting', [mark])
  expect(restarted.abandoned).toEqual([path])
})

test('a damaged file among those picked is named, and the others arrive', async () => {
  const fake = startMediaChannels()
  fake.replies.files.push(['/videos/a.mov', '/videos/damaged.mov', '/videos/b.mov'])
  await expect(fake.request('media:pick', [['video']])).resolves.toEqual([
    { path: '/videos/a.mov.mp4', sourceName: 'a.mov' },
    { path: '/videos/b.mov.mp4', sourceName: 'b.mov' },
  ])
  // The first line of the detail is the file's name without its folder. One entry in the list
  // means that the person was asked once.
  expect(fake.asked.map(({ detail }) => detail?.split('\n')[0])).toEqual(['damaged.mov'])
})

test('a full disk is not blamed on the files, and told of once for all that are added together', async () => {
  const fake = startMediaChannels()
  // The dialog never closes, so the first notice still counts as open when the second call fails.
  const ask = vi.spyOn(fake.platform.dialogs, 'ask').mockReturnValue(new Promise(() => {}))
  // Two of the three fail, and one for want of space. That reason covers the whole pick, so
  // damaged.mov is listed in the full-disk notice too and no second notice follows.
  fake.replies.files.push(['/videos/a.mov', '/videos/damaged.mov', '/videos/huge.mov'])
  await expect(fake.request('media:pick', [['video']])).resolves.toHaveLength(1)
  const marks = await fake.request('media:mark', [[new PageFile('/videos/huge.mov')]])
  // The later call still rejects for the page although it opens no further dialog.
  await expect(fake.request('media:register', [marks])).rejects.toThrow('No space left')
  expect(ask.mock.calls.map(([, { message, detail }]) => [message, detail])).toEqual([
    ['Your disk is full', 'damaged.mov\nhuge.mov\n\nFree up some space, then try again.'],
  ])
})

test('checks marks and hashes before any service sees them', async () => {
  const { request, forgotten } = startMediaChannels()
  await expect(request('media:register', [[]])).resolves.toEqual([])
  // One more than the 500 marks that a call may hold.
  const marks = Array(501).fill(crypto.randomUUID())
  await expect(request('media:register', [marks])).rejects.toThrow('500')
  await expect(request('media:pick', [['document']])).rejects.toThrow()
  // The doubled hash has 64 digits, which the lookup accepts, whereas forgetting takes exactly 32
  // in lower case.
  await expect(request('media:locate', [HASH + HASH])).resolves.toBeNull()
  await expect(request('media:forget', [HASH + HASH])).rejects.toThrow()
  await expect(request('media:forget', [HASH.toUpperCase()])).rejects.toThrow()
  await request('media:forget', [HASH])
  expect(forgotten).toEqual([HASH])
})

/**
 * The fake gives the same folder for every name, so videos and downloads both land in the
 * temporary folder.
 */
const startExportChannels = () => {
  const fake = createFakePlatform({ pathOf: () => folder })
  registerExportIpc(createIpcContext(fake.platform), createExportFiles())
  return fake
}

test('asks again before it empties a file that the person did not name', async () => {
  const { request, replies, suggestedPaths } = startExportChannels()
  const existing = join(folder, 'trip.mp4')
  await writeFile(existing, 'last summer')

  // The first answer lacks the extension, and its completed name exists already; the second answer
  // cancels the repeated dialog.
  replies.saves.push(join(folder, 'trip'), undefined)
  await expect(request('export:create', ['  My trip '])).resolves.toEqual({ kind: 'cancelled' })
  // The first suggestion is the trimmed name with its extension, the second the file that would
  // have been replaced.
  expect(suggestedPaths).toEqual([join(folder, 'My trip.mp4'), existing])
  expect(await readFile(existing, 'utf8')).toBe('last summer')

  // This time the second answer names the existing file in full, which counts as consent, so it is
  // opened.
  replies.saves.push(join(folder, 'trip'), existing)
  await expect(request('export:create', ['trip'])).resolves.toMatchObject({
    kind: 'created',
    file: { path: existing },
  })
  // The extension is compared without regard to case, so ".MP4" isn't followed by another ".mp4".
  replies.saves.push(join(folder, 'OTHER.MP4'))
  await expect(request('export:create', ['other'])).resolves.toMatchObject({
    file: { path: join(folder, 'OTHER.MP4') },
  })
})

test('offers the home folder to a person without folders for videos and downloads', async () => {
  // Downloads can't be resolved at all, and the other folders resolve to a path that doesn't
  // exist. Both ways of lacking a folder must lead to the home folder.
  const pathOf = (name: string) => {
    if (name === 'downloads') throw new Error('This system has no such folder')
    return join(folder, 'gone')
  }
  const { platform, request, suggestedPaths } = createFakePlatform({ pathOf })
  registerExportIpc(createIpcContext(platform), createExportFiles())
  await request('export:create', ['trip'])
  expect(suggestedPaths).toEqual([join(homedir(), 'trip.mp4')])
})

// The first name loses ":" and "?" but keeps its own extension. The second is nothing but trailing
// dots, so the default takes over. The third is cut from 200 letters to 124, which at two bytes
// each in UTF-8 make 248 bytes.
test.each([
  ['Trip 1: why?.mov', 'Trip 1 why.mov'],
  ['...', 'video.mp4'],
  ['é'.repeat(200), `${'é'.repeat(124)}`],
])('saves the download %s under the portable name %s', async (name, expected) => {
  const { request } = startExportChannels()
  const created = await request('export:create-in-downloads', [name])
  await request('export:close', [(created as { file: { id: string } }).file.id])
  expect(await readdir(folder)).toEqual([expected])
})

test('the first download of all makes the folder for downloads', async () => {
  // Only the parent exists at this point, so opening the export has to create the folder.
  const downloads = join(folder, 'Downloads')
  const { platform, request } = createFakePlatform({ pathOf: () => downloads })
  registerExportIpc(createIpcContext(platform), createExportFiles())
  const path = join(downloads, 'clip.mp4')
  await expect(request('export:create-in-downloads', ['clip.mp4'])).resolves.toMatchObject({
    kind: 'created',
    file: { path },
  })
})

test('writes bytes at their positions and nothing else', async () => {
  const { request } = startExportChannels()
  const created = await request('export:create-in-downloads', ['clip.mp4'])
  const { id, path } = (created as { file: { id: string; path: string } }).file
  const bytes = new TextEncoder().encode('abc')
  // The second half is written first: bytes 3 to 5, then 0 to 2, which together read "abcabc".
  await request('export:write', [id, bytes, 3])
  await request('export:write', [id, bytes, 0])
  await expect(request('export:write', [id, [1, 2], 0])).rejects.toThrow()
  await expect(request('export:write', [id, bytes, -1])).rejects.toThrow()
  await expect(request('export:write', [id, bytes, 0.5])).rejects.toThrow()
  // The three refused writes have neither closed the export nor changed its content.
  await expect(request('export:close', [id])).resolves.toEqual({ path })
  expect(await readFile(path, 'utf8')).toBe('abcabc')
  // Closing ends the life of an id, so a later abort finds no export under it.
  await expect(request('export:abort', [id])).rejects.toThrow(
    `No export file is open with id ${id}`,
  )
  await expect(request('export:create', ['a/b'])).rejects.toThrow()
})

test('a recording arrives in pieces, replaces no other, and cannot leave its folder', async () => {
  const fake = startMediaChannels()
  await fake.platform.openWindow({} as never)
  const send = (id: string, name: string, position: number, text: string, isLast = true) =>
    fake.request('media:save-recording', [{ id, name, position, isLast }, Buffer.from(text)], {
      window: fake.windows[0],
    })
  const [first, second] = [crypto.randomUUID(), crypto.randomUUID()]

  // A piece that isn't the last answers with an empty list, as there is no complete file to
  // register yet.
  await expect(send(first, 'take.webm', 0, 'one ', false)).resolves.toEqual([])
  // Position 4 is the length of "one ", so this piece continues where the first one ended.
  await expect(send(first, 'take.webm', 4, 'two')).resolves.toEqual([
    { path: join(folder, 'take.webm.mp4') },
  ])
  // The same name under another id is another recording, so it becomes "take (1).webm" beside the
  // first.
  await send(second, 'take.webm', 0, 'other')
  // The first two fail on their leading dot, the third on an extension that isn't in the list.
  for (const name of ['../take.webm', '.hidden.wav', 'take.desktop']) {
    await expect(send(crypto.randomUUID(), name, 0, 'x')).rejects.toThrow()
  }
  // A new recording has to begin at position 0. The listing below also shows that this attempt
  // leaves no file behind.
  await expect(send(crypto.randomUUID(), 'gap.wav', 9, 'x')).rejects.toThrow('out of order')

  expect((await readdir(folder)).sort()).toEqual(['take (1).webm', 'take.webm'])
  expect(await readFile(join(folder, 'take.webm'), 'utf8')).toBe('one two')
})
