/*
 * Runs the media registry and the upload copy index together on real files in temporary folders.
 * `openLibrary` puts both over two JSON files in one folder, so a second call on that folder acts
 * as a restart: it knows only what reached the disk. The other helpers write small text files
 * whose names and contents decide type, size and hash. Tests then rename, truncate or remove those
 * files to see which answers depend on the disk and which on the records.
 */
import { mkdir, readdir, readFile, rename, rm, truncate, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { temporaryFolder } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { createMediaRegistry } from './media-registry.ts'
import { createUploadCopyIndex } from './upload-copy-index.ts'
import type { UploadCopyEntry } from './upload-copy-index.ts'

const NOW = '2026-12-26T06:00:00.000Z'

/**
 * The two share one index object, as the registry asks it about copy hashes and tells it to forget
 * originals.
 */
const openLibrary = (folder: string) => {
  const uploadCopies = createUploadCopyIndex(join(folder, 'upload-copies.json'))
  const path = join(folder, 'media-registry.json')
  const registry = createMediaRegistry({ path, uploadCopies, now: () => new Date(NOW) })
  return { registry, uploadCopies }
}

const fileIn = async (folder: string, name: string, content = name): Promise<string> => {
  const path = join(folder, name)
  await writeFile(path, content)
  return path
}

/**
 * The hash is built from the content instead of being computed, so equal content gives equal
 * hashes. `content.length` matches the size on disk only for ASCII text, where one character is
 * one byte.
 */
const copyIn = async (
  folder: string,
  originalHash: string,
  name: string,
  content: string,
): Promise<UploadCopyEntry> => ({
  hash: `hash of ${content}`,
  path: await fileIn(folder, name, content),
  sizeBytes: content.length,
  width: 1280,
  height: 720,
  madeForShortSide: 720,
  original: { hash: originalHash, width: 1920, height: 1080, fps: 30, sizeBytes: 9 },
})

test('media are registered by content and found again after a restart', async () => {
  const folder = await temporaryFolder()
  const video = await fileIn(folder, 'a.MP4')
  const notes = await fileIn(folder, 'notes.txt')
  // Has a media extension but is no regular file, so only the check on the stat result can keep it
  // out.
  const folderNamedLikeMedia = join(folder, 'b.mov')
  await mkdir(folderNamedLikeMedia)
  const sound = await fileIn(folder, 'c.m4a')

  const { registry } = openLibrary(folder)
  // Four paths go in and two files come out, in the order of the paths and not of their names.
  const files = await registry.register([sound, folderNamedLikeMedia, notes, video])
  expect(files).toMatchObject([
    { path: sound, kind: 'audio', mimeType: 'audio/mp4' },
    { path: video, kind: 'video', mimeType: 'video/mp4', name: 'a.MP4', sizeBytes: 5 },
  ])
  // The sizes and URLs follow from the input: 'a.MP4' is its own content, hence 5 bytes, and the
  // URL ends in the content hash.
  expect(files[1]!.url).toBe(`kvmedia://media/${files[1]!.hash}`)

  const restarted = openLibrary(folder).registry
  expect(await restarted.list()).toEqual(files)
  expect(await restarted.locate(files[1]!.hash)).toEqual(files[1])
  const text = await readFile(join(folder, 'media-registry.json'), 'utf8')
  // The limit of 4 keeps just the first lines, enough to pin the tab indentation and `hash` as the
  // first key of an entry.
  expect(text.split('\n', 4)).toEqual([
    '{',
    '\t"entries": [',
    '\t\t{',
    `\t\t\t"hash": "${files[0]!.hash}",`,
  ])
  expect(JSON.parse(text).entries[0].registeredAt).toBe(NOW)
  expect((await readdir(folder)).filter((name) => name.endsWith('.tmp'))).toEqual([])
})

test('one missing file fails the whole call and changes nothing', async () => {
  const folder = await temporaryFolder()
  const { registry } = openLibrary(folder)
  // The first path is fine, so this shows that a good file is not kept when another in the same
  // call fails.
  const paths = [await fileIn(folder, 'a.mp4'), join(folder, 'gone.mp4')]
  await expect(registry.register(paths)).rejects.toMatchObject({ code: 'ENOENT' })
  expect(await registry.list()).toEqual([])
  // Not even an empty registry file may appear, which means the failure came before any save.
  expect(await readdir(folder)).toEqual(['a.mp4'])
})

test('equal content is one entry, which keeps its place and takes the latest path', async () => {
  const folder = await temporaryFolder()
  const { registry } = openLibrary(folder)
  const first = await fileIn(folder, 'first.mp4', 'same')
  const second = await fileIn(folder, 'second.mp4', 'same')
  const other = await fileIn(folder, 'other.mp4')
  const pathsOf = async () => (await registry.list()).map(({ path }) => path)

  const answers = await registry.register([first, second, other])
  // Every path gets its own answer, although `first` and `second` share one entry in the registry.
  expect(answers.map(({ path }) => path)).toEqual([first, second, other])
  // `second` came later in the call and replaced the path of `first`. Setting an existing key of a
  // Map keeps its position, so the entry stays ahead of `other`, also when `first` is registered
  // again below.
  expect(await pathsOf()).toEqual([second, other])
  await registry.register([first])
  expect(await pathsOf()).toEqual([first, other])
})

test('a file is located only while it is there with its size', async () => {
  const folder = await temporaryFolder()
  const { registry } = openLibrary(folder)
  const path = await fileIn(folder, 'a.mp4')
  const [file] = await registry.register([path])
  const hash = file!.hash
  await rename(path, `${path}.away`)
  expect(await registry.locate(hash)).toBeNull()
  await rename(`${path}.away`, path)
  expect(await registry.locate(hash)).toEqual(file)
  // The file is still there, but its 5 bytes have become 2, so it no longer counts as the
  // registered one.
  await truncate(path, 2)
  expect(await registry.locate(hash)).toBeNull()
  // Listing does not look at the disk, so the entry stays although `locate` now answers null.
  expect(await registry.list()).toEqual([file])
})

test('an upload copy leads back to its file, also when that is forgotten or copied anew', async () => {
  const folder = await temporaryFolder()
  const { registry, uploadCopies } = openLibrary(folder)
  const path = await fileIn(folder, 'a.mp4')
  const [file] = await registry.register([path])
  const oldCopy = await copyIn(folder, file!.hash, 'old.mp4', 'old copy')
  const newCopy = await copyIn(folder, file!.hash, 'new.mp4', 'new copy')
  await uploadCopies.save(oldCopy, path)
  // The second save for the same original deletes old.mp4 and its entry, yet the old hash must go
  // on leading to the original.
  await uploadCopies.save(newCopy, path)

  expect(await readdir(folder)).not.toContain('old.mp4')
  expect(await uploadCopies.copyOf(file!.hash)).toEqual(newCopy)
  expect(await uploadCopies.locate(oldCopy.hash)).toBeNull()
  for (const { hash } of [oldCopy, newCopy]) {
    expect(await registry.locate(hash)).toEqual(file)
    const origin = { hash: file!.hash, name: 'a.mp4', isOnDisk: true }
    expect(await registry.originOfUploadCopy(hash)).toEqual(origin)
  }

  await registry.forget(file!.hash)
  expect(await readdir(folder)).not.toContain('new.mp4')
  // Would reject if forgetting had deleted the original. The changed size is what turns `isOnDisk`
  // to false below.
  await truncate(path, 1)
  const restarted = openLibrary(folder).registry
  const origin = { hash: file!.hash, name: 'a.mp4', isOnDisk: false }
  // The registry entry is gone by now, so name and path can only come from the origin record in
  // the index file.
  expect(await restarted.originOfUploadCopy(newCopy.hash)).toEqual(origin)
  expect(await restarted.originOfUploadCopy('unknown')).toBeNull()
})

test('two files whose copies are equal keep one copy each', async () => {
  const folder = await temporaryFolder()
  // Both copies contain 'black' and so have one hash, but they belong to the originals 'one' and
  // 'two'. An index keyed by copy hash would lose one of them.
  const one = await copyIn(folder, 'one', 'one.mp4', 'black')
  const two = await copyIn(folder, 'two', 'two.mp4', 'black')
  const { uploadCopies } = openLibrary(folder)
  await uploadCopies.save(one, '/one')
  await uploadCopies.save(two, '/two')
  const restarted = openLibrary(folder).uploadCopies
  expect(await restarted.copyOf('one')).toEqual(one)
  expect(await restarted.copyOf('two')).toEqual(two)
  // With the first match gone, `locate` has to go on to the next copy of equal content instead of
  // giving up.
  await rm(one.path)
  expect(await restarted.locate(one.hash)).toEqual(two)
})

test('an index written by an earlier version is read', async () => {
  const folder = await temporaryFolder()
  // Takes `madeForShortSide` out of the copy, and the file below has no `origins` either. The
  // schema must fill in null and an empty list.
  const { madeForShortSide: _, ...copy } = await copyIn(folder, 'one', 'one.mp4', 'copy')
  await fileIn(folder, 'upload-copies.json', JSON.stringify({ copies: [copy] }))
  const { uploadCopies } = openLibrary(folder)
  expect(await uploadCopies.copyOf('one')).toEqual({ ...copy, madeForShortSide: null })
  expect(await uploadCopies.originOf(copy.hash)).toBeNull()
})

test('a registry that cannot be read is never written over', async () => {
  const folder = await temporaryFolder()
  const damaged = '{"entries":[{"hash":'
  await fileIn(folder, 'media-registry.json', damaged)
  const { registry } = openLibrary(folder)
  await expect(registry.list()).rejects.toThrow()
  // The failed read must also stop the registration. Starting from an empty map would replace the
  // damaged file, which a person might still repair.
  await expect(registry.register([await fileIn(folder, 'a.mp4')])).rejects.toThrow()
  expect(await registry.originOfUploadCopy('any')).toBeNull()
  expect(await readFile(join(folder, 'media-registry.json'), 'utf8')).toBe(damaged)
})

test('what a failed write left out reaches the disk with the next one', async () => {
  const folder = await temporaryFolder()
  const userData = join(folder, 'user-data')
  const { registry } = openLibrary(userData)
  const first = await fileIn(folder, 'first.mp4')
  // The folder for the registry does not exist yet, so the write fails after the entry has been
  // added in memory.
  await expect(registry.register([first])).rejects.toMatchObject({ code: 'ENOENT' })
  await mkdir(userData)
  // Three registrations overlap here. Together with the one whose write failed they make 4
  // entries, so no save may drop what another added.
  const others = ['a.mp4', 'b.mp4', 'c.mp4'].map((name) => fileIn(folder, name))
  await Promise.all(others.map(async (path) => registry.register([await path])))
  expect(await openLibrary(userData).registry.list()).toHaveLength(4)
})
