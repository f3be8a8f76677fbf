/*
 * Drives export files through real temporary folders, from opening over positioned writes to
 * closing or giving up. While a video is being written it lies beside its destination under a name
 * ending in ".unfinished", and only closing renames it, so the folder listings show which stage
 * was reached. What is open is remembered per `createExportFiles()` call, so a second instance
 * plays the application after a restart.
 */
import { access, mkdir, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'

import { temporaryFolder } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { createExportFiles } from './export-files.ts'
import type { ExportFiles } from './export-files.ts'

/**
 * Opening reports trouble as a value instead of rejecting. Throwing here makes a failed opening
 * stop the test with its own message.
 */
const created = async (creation: ReturnType<ExportFiles['open']>) => {
  const answer = await creation
  if (answer.kind === 'failed') throw new Error(answer.failure.message)
  return answer.file
}

test('chunks land at their positions in any order', async () => {
  const files = createExportFiles()
  const path = join(await temporaryFolder(), 'video.mp4')
  // At 25 bytes this is longer than the 11 of "hello world", so writing over it in place would
  // leave its tail in the result.
  await writeFile(path, 'an older and longer video')
  const { id } = await created(files.open(path))
  expect(files.hasOpenFiles()).toBe(true)
  // "hello " fills positions 0 to 5, so "world" belongs at 6 even though it is sent first. The
  // empty chunk has nothing to write and must still resolve.
  await Promise.all([
    files.write(id, Buffer.from('world'), 6),
    files.write(id, Buffer.from(''), 0),
    files.write(id, Buffer.from('hello '), 0),
  ])
  // Closing forgets the id, which is why a later write, close or abort all reject with the same
  // message.
  expect(await files.close(id)).toEqual({ path })
  expect(files.hasOpenFiles()).toBe(false)
  expect(await readFile(path, 'utf8')).toBe('hello world')
  const message = `No export file is open with id ${id}`
  await expect(files.write(id, Buffer.from('x'), 0)).rejects.toThrow(message)
  await expect(files.close(id)).rejects.toThrow(message)
  await expect(files.abort(id)).rejects.toThrow(message)
})

test('a crash leaves nothing under the name of the video, and the next export clears it away', async () => {
  const folder = await temporaryFolder()
  const path = join(folder, 'video.mp4')
  const crashing = createExportFiles()
  // This export is never closed, so its handle stays open and its unfinished file stays on disk,
  // unknown to the second instance.
  const cut = await created(crashing.open(path))
  await crashing.write(cut.id, Buffer.from('half a video'), 0)
  expect(await readdir(folder)).toEqual(['video.mp4.unfinished'])

  const files = createExportFiles()
  // Opening deletes the leftover first, since the new file is created with the flag "wx", which
  // refuses an existing one.
  const { id } = await created(files.open(path))
  await files.write(id, Buffer.from('whole'), 0)
  await files.close(id)
  expect(await readdir(folder)).toEqual(['video.mp4'])
  expect(await readFile(path, 'utf8')).toBe('whole')
  // Releases the handle of the cut export. Its unfinished file is gone by now, which the forced
  // deletion tolerates.
  await crashing.abortAll()
})

test('a download that a crash cut off makes room for the next, but two at once keep apart', async () => {
  const folder = await temporaryFolder()
  const path = join(folder, 'video.mp4')
  await writeFile(`${path}.unfinished`, 'half a video of last week')
  const files = createExportFiles()
  // Both calls can find "video.mp4" free on disk. The first to start reserves its unfinished path
  // before it awaits anything, so the other sees the reservation and moves on to "video (1).mp4".
  const downloads = await Promise.all([0, 1].map(() => created(files.openUnused(path))))
  const exported = await created(files.open(join(folder, 'video (2).mp4')))
  // None of the first three names is on disk yet, but their unfinished paths are reserved, the
  // third by the export, so this download gets number 3.
  downloads.push(await created(files.openUnused(path)))
  // Each download holds its own name, so a mix-up between two of them would show in the content.
  for (const { id, path: own } of downloads) await files.write(id, Buffer.from(basename(own)), 0)
  await files.close(exported.id)
  const names = ['video.mp4', 'video (1).mp4', 'video (3).mp4']
  // Sorted, because either of the two simultaneous downloads may win the plain name.
  expect(downloads.map((file) => basename(file.path)).toSorted()).toEqual(names.toSorted())
  for (const { id, path: own } of downloads) {
    expect(await readFile((await files.close(id)).path, 'utf8')).toBe(basename(own))
  }
  // Three downloads and the export; the leftover of last week is not among them.
  expect(await readdir(folder)).toHaveLength(4)
})

test('a download leaves alone a file that took its name meanwhile', async () => {
  const files = createExportFiles()
  const path = join(await temporaryFolder(), 'video.mp4')
  const { id } = await created(files.openUnused(path))
  // The name was free at opening and nothing holds it on disk until closing. A download may not
  // replace a file, so `close` searches again: attempt 0 is taken, attempt 1 is free.
  await writeFile(path, 'from another program')
  expect(basename((await files.close(id)).path)).toBe('video (1).mp4')
  expect(await readFile(path, 'utf8')).toBe('from another program')
})

test('an export that is given up leaves the video that it was to replace', async () => {
  const files = createExportFiles()
  const folder = await temporaryFolder()
  // Its own name leaves no room for an addition.
  const path = join(folder, `${'a'.repeat(251)}.mp4`)
  await writeFile(path, 'last summer')
  const { id } = await created(files.open(path))
  // The name has 251 + 4 = 255 bytes, the most that is allowed. The unfinished name keeps its last
  // 10 characters, adds the 11 of ".unfinished", and cuts the part before them to 234 bytes, which
  // makes 255 again.
  await files.write(id, Buffer.from('half a video'), 0)
  expect(await readFile(path, 'utf8')).toBe('last summer')
  await files.abort(id)
  expect(await readFile(path, 'utf8')).toBe('last summer')
  expect(await readdir(folder)).toHaveLength(1)
})

test('a video whose name was taken by a folder can still be given up', async () => {
  const files = createExportFiles()
  const folder = await temporaryFolder()
  const path = join(folder, 'video.mp4')
  const { id } = await created(files.open(path))
  // A file cannot be renamed onto a folder, so closing fails at its last step. The id is forgotten
  // only after the renaming, which lets `abort` still find the file and delete it.
  await mkdir(path)
  await expect(files.close(id)).rejects.toThrow()
  await files.abort(id)
  expect(await readdir(folder)).toEqual(['video.mp4'])
  expect(files.hasOpenFiles()).toBe(false)
})

// Runs once with nothing at the path and once with an older video there, since opening checks an
// existing file before it starts.
test.each([undefined, 'last summer'])('a second export to one file never mixes', async (older) => {
  const files = createExportFiles()
  const path = join(await temporaryFolder(), 'video.mp4')
  if (older) await writeFile(path, older)
  const first = await created(files.open(path))
  await files.write(first.id, Buffer.from('the first video'), 0)
  // Both exports would share one unfinished path, so opening the second aborts the first and its
  // id is no longer known.
  const second = await created(files.open(path))
  await expect(files.write(first.id, Buffer.from('x'), 0)).rejects.toThrow('No export file is open')
  await files.write(second.id, Buffer.from('second'), 0)
  await files.close(second.id)
  // Writing over the first export's bytes would have given "secondrst video".
  expect(await readFile(path, 'utf8')).toBe('second')
})

test('aborted files are deleted, also those that are gone already', async () => {
  const files = createExportFiles()
  const folder = await temporaryFolder()
  const first = await created(files.open(join(folder, 'first.mp4')))
  const second = await created(files.open(join(folder, 'second.mp4')))
  const third = await created(files.open(join(folder, 'third.mp4')))
  await files.abort(first.id)
  // The file vanishes behind the back of `files`, which still counts it as open.
  await rm(`${second.path}.unfinished`)
  const aborting = files.abortAll()
  // Checked before awaiting on purpose: each abort forgets its id before its first wait, so
  // nothing counts as open while the deletions are still running.
  expect(files.hasOpenFiles()).toBe(false)
  await aborting
  await expect(access(third.path)).rejects.toThrow()
  expect(await readdir(folder)).toEqual([])
})

test('one file that cannot be deleted does not keep the others', async () => {
  const files = createExportFiles()
  const folder = await temporaryFolder()
  const [first] = await Promise.all(
    ['first', 'second', 'third'].map((name) => created(files.open(join(folder, name)))),
  )
  await rm(`${first!.path}.unfinished`)
  // A folder in place of the unfinished file makes its deletion fail, because that deletion is not
  // recursive. The other two must still be deleted before the error is thrown.
  await mkdir(`${first!.path}.unfinished`)
  await expect(files.abortAll()).rejects.toThrow()
  expect(await readdir(folder)).toEqual(['first.unfinished'])
})

test('a download takes the first free name, and cuts one that leaves no room', async () => {
  const files = createExportFiles()
  const folder = await temporaryFolder()
  const nameOf = async (name: string) => {
    const { id, path } = await created(files.openUnused(join(folder, name)))
    await files.close(id)
    return basename(path)
  }
  expect(await nameOf('video.mp4')).toBe('video.mp4')
  expect(await nameOf('video.mp4')).toBe('video (1).mp4')
  expect(await nameOf('video.mp4')).toBe('video (2).mp4')
  // A leading dot does not begin an extension, so the number goes to the very end.
  expect(await nameOf('.clip')).toBe('.clip')
  expect(await nameOf('.clip')).toBe('.clip (1)')

  // 245 + 4 bytes and the 6 of the longest number, " (999)", make exactly 255, so nothing is cut.
  const fits = `${'a'.repeat(245)}.mp4`
  expect(await nameOf(fits)).toBe(fits)
  // Each of these is one character of 25 bytes.
  const family = '👨‍👩‍👧‍👦'
  // The extension and the longest number leave 255 - 4 - 6 = 245 bytes. Nine characters take 225,
  // a tenth would need 250, so it is dropped whole instead of being split.
  expect(await nameOf(`${family.repeat(10)}.mp4`)).toBe(`${family.repeat(9)}.mp4`)
  expect(await nameOf(`${family.repeat(10)}.mp4`)).toBe(`${family.repeat(9)} (1).mp4`)
})

test('all thousand names taken', async () => {
  const files = createExportFiles()
  const path = join(await temporaryFolder(), 'a.mp4')
  // With the plain name these make 1000, which are attempts 0 to 999.
  const others = Array.from({ length: 999 }, (_, index) =>
    path.replace('.mp4', ` (${index + 1}).mp4`),
  )
  await Promise.all([path, ...others].map((taken) => writeFile(taken, '')))
  const failure = { code: 'file-system-error', message: `Every numbered name for ${path} is taken` }
  // This error carries no system error code, so it falls back to the general one.
  expect(await files.openUnused(path)).toEqual({ kind: 'failed', failure })
})

test('a file that cannot be opened says why', async () => {
  const files = createExportFiles()
  const folder = await temporaryFolder()
  await writeFile(join(folder, 'file'), '')
  const codeOf = async (path: string) => {
    const answer = await files.open(path)
    // An opening that succeeds gives false, which matches none of the expected codes.
    return answer.kind === 'failed' && answer.failure.code
  }
  // A missing file is no obstacle to the check for replacing, so this error comes from creating
  // the unfinished file in a folder that does not exist.
  expect(await codeOf(join(folder, 'gone', 'a.mp4'))).toBe('folder-not-found')
  expect(await codeOf(join(folder, 'file', 'a.mp4'))).toBe('folder-not-found')
  expect(await codeOf(folder)).toBe('permission-denied')
  // A name that is too long has no code of its own in the table.
  expect(await codeOf(join(folder, 'a'.repeat(300)))).toBe('file-system-error')
  // A file counts as open only once its handle exists, so failures leave nothing behind.
  expect(files.hasOpenFiles()).toBe(false)
})
