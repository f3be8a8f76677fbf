/*
 * Runs conversions on real media files with the real tools, then probes the results or lists the
 * directory to see what was left there. The tests cover which sources are converted and which pass
 * through, how calls share or give up a conversion, and what failures leave behind. Where timing
 * matters, they wait for a visible sign, such as the directory appearing, and not for a fixed
 * time.
 */
import { execFileSync } from 'node:child_process'
import { copyFile, mkdir, open, readdir, stat, utimes, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'

import type { DesktopMediaProcessing } from '@kavrix/desktop-bridge'
import { enginePreparation, partialPathOf, probeMedia, resolveFfprobe } from '@kavrix/desktop-media'
import {
  editedFixture,
  mainAacFixture,
  pictureFixture,
  temporaryFolder,
  truncatedFixture,
  videoFixture,
} from '@kavrix/desktop-media/testing'
import type { VideoFixture } from '@kavrix/desktop-media/testing'
import { expect, test, vi } from 'vitest'

import { convertedFileNameOf, createConvertedMedia } from './converted-media.ts'

const probe = (path: string) => probeMedia({ path, binaries: { ffprobe: resolveFfprobe() } })

const silent = (): void => {}

const sourceIn = async (folder: string, name: string, fixture: VideoFixture = {}) => {
  const path = join(folder, name)
  await copyFile(await videoFixture(fixture), path)
  return path
}

/**
 * Two pieces of 300 ms each give the 0.6 seconds that the table expects.
 */
const trimmed = async (): Promise<string> => {
  const pieces = [
    { durationMs: 300, mediaTime: 1024 },
    { durationMs: 300, mediaTime: 10240 },
  ]
  return editedFixture(await videoFixture(), pieces)
}

test.each<
  [string, () => Promise<string>, { seconds?: number; hasVideo?: boolean; width?: number }]
>([
  ['a QuickTime file', () => videoFixture({ extension: '.mov' }), {}],
  ['a turned phone video', () => videoFixture({ extension: '.mov', rotation: 90 }), {}],
  ['two sound tracks', () => videoFixture({ soundTracks: 2 }), {}],
  ['two video tracks', () => videoFixture({ videoTracks: 2 }), {}],
  ['Opus in MP4', () => videoFixture({ audioCodec: 'libopus' }), {}],
  ['AAC of another profile', mainAacFixture, {}],
  ['ten-bit video', () => videoFixture({ pixelFormat: 'yuv420p10le' }), {}],
  ['odd sides', () => videoFixture({ extension: '.mkv', videoCodec: 'ffv1', width: 321 }), {}],
  ['oblong pixels', () => videoFixture({ options: ['-vf', 'setsar=4/3'] }), { width: 426 }],
  ['an AVI file', () => videoFixture({ extension: '.avi', audioCodec: 'mp3' }), {}],
  [
    'sound with a cover picture',
    () => videoFixture({ extension: '.mov', videoTracks: 0, hasCover: true }),
    { hasVideo: false },
  ],
  [
    'a recording whose edit names no length',
    () => videoFixture({ options: ['-movflags', 'frag_keyframe+delay_moov'] }),
    {},
  ],
  ['a video trimmed into two pieces', trimmed, { seconds: 0.6 }],
])('%s becomes a file that the engine takes', async (_name, source, expected) => {
  const path = await source()
  const [converted] = await createConvertedMedia(await temporaryFolder()).prepare([path], silent)
  // Another path shows that the source was converted and not merely passed through.
  expect(converted).not.toBe(path)
  const found = await probe(converted!)
  expect(enginePreparation(found)).toEqual({ kind: 'ready' })
  expect(found.video !== undefined).toBe(expected.hasVideo ?? true)
  if (found.video) expect(found.video.width).toBe(expected.width ?? 320)
  expect(found.audio).toBeDefined()
  // Converting may shift the length slightly, so less than a tenth of a second of difference is
  // accepted.
  expect(Math.abs(found.durationSeconds! - (expected.seconds ?? 1))).toBeLessThan(0.1)
})

test('a fragmented recording without edits is left alone', async () => {
  // The counterpart of the fragmented row in the table, made with other flags: being fragmented is
  // no reason to convert by itself.
  const options = ['-movflags', 'frag_keyframe+empty_moov+default_base_moof']
  const path = await videoFixture({ options })
  expect(await createConvertedMedia(await temporaryFolder()).prepare([path], silent)).toEqual([
    path,
  ])
})

test('a source is converted once, and anew after it has changed', async () => {
  const folder = await temporaryFolder()
  const directory = join(folder, 'Converted')
  const moving = await sourceIn(folder, 'Trip.final.MOV', { extension: '.mov' })
  const ready = await sourceIn(folder, 'ready.mp4')
  const picture = await pictureFixture()
  const media = createConvertedMedia(directory)
  const report = vi.fn<(processing: DesktopMediaProcessing) => void>()

  const first = await media.prepare([picture, moving, ready], report)
  // The results keep the order of the paths; the picture and the ready video come back unchanged.
  expect(first).toEqual([picture, expect.stringContaining(directory), ready])
  // Only the last extension is taken off the name, so `Trip.final` keeps its dot.
  expect(basename(first[1]!)).toMatch(/^Trip\.final-[0-9a-f]{10}\.mp4$/)
  const processing = { path: moving, name: 'Trip.final.MOV', stage: 'registering' }
  // The ready video was prepared after this one, yet the last report is still about the converted
  // file: what needs no conversion reports nothing.
  expect(report).toHaveBeenLastCalledWith({ ...processing, fraction: 1 })

  report.mockClear()
  // A new instance remembers nothing of the first, so the file is found again by its name in the
  // directory alone.
  const again = createConvertedMedia(directory)
  expect(await again.prepare([moving], report)).toEqual([first[1]])
  expect(report).not.toHaveBeenCalled()

  // The bytes stay the same and only the time moves, by five seconds. It is part of the
  // fingerprint, so a second file is made and the first one stays.
  await utimes(moving, new Date(), new Date(Date.now() + 5000))
  expect(await again.prepare([moving], report)).not.toEqual([first[1]])
  expect(await readdir(directory)).toHaveLength(2)
})

test('calls for one source share its conversion', async () => {
  const folder = await temporaryFolder()
  const path = await sourceIn(folder, 'clip.mov', { extension: '.mov' })
  const media = createConvertedMedia(join(folder, 'Converted'))
  const reports = [vi.fn<() => void>(), vi.fn<() => void>()]
  // Whichever call comes second finds the conversion running and adds its own report to it, so
  // both hear of the progress.
  const [one, other] = await Promise.all(reports.map((report) => media.prepare([path], report)))
  expect(one).toEqual(other)
  expect(reports.map((report) => report.mock.calls.length > 0)).toEqual([true, true])
  expect(enginePreparation(await probe(one![0]!))).toEqual({ kind: 'ready' })
})

test('a conversion that nobody waits for gives way to the next, and can be asked for again', async () => {
  const folder = await temporaryFolder()
  const directory = join(folder, 'Converted')
  const media = createConvertedMedia(directory)
  // A minute of video keeps the conversion busy long enough to be interrupted.
  const long = await sourceIn(folder, 'long.avi', { extension: '.avi', seconds: 60 })
  const next = await sourceIn(folder, 'next.mov', { extension: '.mov' })
  // The expectation is attached before the abort, so that the rejection finds a handler when it
  // comes.
  const ended = expect(media.prepare([long], silent)).rejects.toMatchObject({
    code: 'process-aborted',
  })
  const soon = { interval: 1, timeout: 60_000 }
  // A conversion begins by making the directory, so its appearance shows that the long one is
  // under way.
  await vi.waitFor(() => stat(directory), soon)
  // This alone aborts nothing; the conversion ends when the next one starts and finds that it has
  // no reports left.
  media.stopWaiting(long)
  // The spy still calls the real method, so the conversion is truly aborted.
  const abort = vi.spyOn(AbortController.prototype, 'abort')
  const following = media.prepare([next], silent)
  // Asked for any sooner, it would just go on.
  await vi.waitFor(() => expect(abort).toHaveBeenCalled(), soon)
  abort.mockRestore()
  // The long source is asked for again while its aborted conversion may still be winding down. The
  // new call waits for that end and starts over, so the first call rejects and this one succeeds.
  await Promise.all([following, media.prepare([long], silent), ended])
  // Exactly two names also means that the aborted conversion left no partial file.
  const names = (await readdir(directory)).map((name) => name.slice(0, 4))
  expect(names.toSorted()).toEqual(['long', 'next'])
})

test('a tool that outlived a crash cannot spoil the next conversion', async () => {
  const folder = await temporaryFolder()
  const path = await sourceIn(folder, 'clip.mov', { extension: '.mov' })
  const { size, mtimeMs } = await stat(path)
  // The same path, size and time give the name that the conversion will choose, and from it the
  // partial file.
  const output = join(folder, convertedFileNameOf(path, size, mtimeMs))
  // The open handle plays the tool that is still writing; `await using` closes it when the test
  // ends.
  await using leftOver = await open(partialPathOf(output), 'w')
  const [converted] = await createConvertedMedia(folder).prepare([path], silent)
  expect(converted).toBe(output)
  // The old handle writes to the file it once opened. The result stays intact only if the
  // conversion put a new file in that place and didn't go on with the old one.
  await leftOver.write(Buffer.alloc(100_000))
  expect(enginePreparation(await probe(output))).toEqual({ kind: 'ready' })
})

test('a damaged video ends the call, keeps what is done and leaves no partial file', async () => {
  const folder = await temporaryFolder()
  const directory = join(folder, 'Converted')
  const good = await sourceIn(folder, 'good.mov', { extension: '.mov' })
  const text = join(folder, 'text.mp4')
  await writeFile(text, 'no video')
  const media = createConvertedMedia(directory)
  const last = await sourceIn(folder, 'last.mov', { extension: '.mov' })
  const preparing = media.prepare([good, text, last], silent)
  await expect(preparing).rejects.toMatchObject({ code: 'ffprobe-failed' })
  // Paths are prepared one after another: the first was finished and is kept, the second failed,
  // and the third was never begun.
  expect(await readdir(directory)).toEqual([expect.stringMatching(/^good-.{10}\.mp4$/)])

  const cut = await truncatedFixture(good, (await stat(good)).size - 2000)
  await expect(media.prepare([cut], silent)).rejects.toMatchObject({ code: 'ffprobe-failed' })
  // A missing file already fails at `stat`, before a tool is started.
  await expect(media.prepare([join(folder, 'gone.mp4')], silent)).rejects.toThrow('ENOENT')
  expect(await readdir(directory)).toHaveLength(1)
})

// Both texts refer to `private.ts`, which really lies beside them as a playable file. A tool that
// followed the reference would succeed, so the failure shows that it was not followed.
test.each([
  ['playlist', '#EXTM3U\n#EXT-X-TARGETDURATION:1\n#EXTINF:1,\nprivate.ts\n#EXT-X-ENDLIST\n'],
  ['script', 'ffconcat version 1.0\nfile private.ts\n'],
])('a %s named like a video brings in no other file', async (_kind, text) => {
  const folder = await temporaryFolder()
  await sourceIn(folder, 'private.ts', { extension: '.ts' })
  const path = join(folder, 'clip.mp4')
  await writeFile(path, text)
  const preparing = createConvertedMedia(join(folder, 'Converted')).prepare([path], silent)
  await expect(preparing).rejects.toMatchObject({ code: 'ffprobe-failed' })
})

test('what is no file passes through, whatever its name', async () => {
  const folder = await temporaryFolder()
  const paths = [join(folder, 'folder.mov'), join(folder, 'pipe.mp4')]
  await mkdir(paths[0]!)
  // Nothing ever writes to this pipe, so a tool that read from it would hang. Both paths come back
  // because they are checked for being regular files first.
  execFileSync('mkfifo', [paths[1]!])
  expect(await createConvertedMedia(folder).prepare(paths, silent)).toEqual(paths)
})

test('a long name leaves room for the partial file', () => {
  // Each of these characters takes three bytes in UTF-8, 249 for all 83. The 76 that remain take
  // 228, and the hyphen, ten digits and `.mp4` add 15. That makes 243 and leaves 12 of the 255
  // bytes that common file systems allow for a name.
  const name = convertedFileNameOf(`/a/${'映'.repeat(83)}.mov`, 1, 1.5)
  expect(name).toMatch(/^映{76}-[0-9a-f]{10}\.mp4$/)
  // Path and time are equal here, so the size alone changes the fingerprint.
  expect(convertedFileNameOf('/a/b.mov', 10, 1.5)).not.toBe(convertedFileNameOf('/a/b.mov', 1, 1.5))
})
