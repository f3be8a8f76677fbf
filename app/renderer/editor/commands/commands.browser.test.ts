/*
 * Exercises the editor's commands against a test host with a small project each. Most tests select
 * clips or move the playhead, run a command and compare the rows as text, such as 'a 0–4, b 4–8',
 * with times in seconds. Others look at the selection, the undo state, the revision or an error.
 * The last ones cover dragged media, refused edits, seeking and playing a stretch.
 */
import type { Composition } from '@kavrix/editor-document'
import {
  audio,
  crossFade,
  image,
  layoutOf,
  project,
  rowEffect,
  seconds,
  video,
} from '@kavrix/editor-document/testing'
import type { OpenedMedia } from '@kavrix/engine'
import { expect, onTestFinished, test, vi } from 'vitest'

import { createTestHost, type TestHost } from '../testing/index.ts'
import {
  canReplaceMedia,
  copySelection,
  deleteSelection,
  draggedMediaKind,
  draggedMediaTicks,
  duplicateSelection,
  insertMediaAtPlayhead,
  insertMediaOnMainRow,
  insertMusicAtPlayhead,
  moveSelectionLeft,
  pasteItems,
  playStretch,
  readMediaDrop,
  seekToFrame,
  splitAtPlayhead,
  writeMediaDrag,
} from './index.ts'

const SONG = { kind: 'audio', assetId: 'song', durationTicks: seconds(3) } as OpenedMedia

/**
 * Ids made by a command differ from run to run, so each one of 36 characters is replaced by 'new'
 * before rows are compared.
 */
function rowsOf(editor: TestHost): string[] {
  const rows = Object.values(layoutOf(editor.getHost().project))
  return rows.map((row) => row.replaceAll(/[\da-f-]{36}/g, 'new'))
}

/**
 * Gives a copy with that row locked; the composition passed in stays as it was.
 */
function withLockedRow(composition: Composition, id: string): Composition {
  const layers = composition.timeline.layers.map((row) =>
    row.id === id ? { ...row, locked: true } : row,
  )
  return { ...composition, timeline: { ...composition.timeline, layers } }
}

test('a split without a selection cuts all that may be cut, in one undo step', async () => {
  const rows = {
    main: [video('a', 0, 4)],
    held: [image('b', 0, 4)],
    fx: [rowEffect('c', 0, 4)],
    sound: [audio('d', 0, 4)],
  }
  const editor = createTestHost(withLockedRow(project(rows), 'held'))
  await editor.editor.seek(1.01)
  splitAtPlayhead(editor.getHost())
  // The seek to 1.01 s ends up on the frame at 1 s, where both cuts fall. The locked row and the
  // row effect stay whole.
  expect(rowsOf(editor)).toEqual(['a 0–1, new 1–4', 'b 0–4', 'c 0–4', 'd 0–1, new 1–4'])
  editor.store.undo()
  // One undo empties the history, so the cuts on both rows were a single step.
  expect(editor.store.getSnapshot()).toMatchObject({ canUndo: false, dirty: false })
})

test('a selected transition is not split, and deleting it keeps the clips', async () => {
  const first = video('a', 0, 4, { transitionOut: crossFade(0.5) })
  const editor = createTestHost(project({ main: [first, video('b', 4, 4)] }))
  await editor.editor.seek(1)
  editor.getHost().select({ kind: 'transition', clipId: 'a' })
  splitAtPlayhead(editor.getHost())
  // The transition is still selected after the split that did nothing, so the deletion takes it
  // and not clip a.
  deleteSelection(editor.getHost())
  expect(rowsOf(editor)).toEqual(['a 0–4, b 4–8'])
  expect(editor.items()[0]).not.toHaveProperty('transitionOut')
})

test('duplicates get rows of their own, beside their originals on the canvas', () => {
  const editor = createTestHost(project({ main: [video('a', 0, 2), video('b', 2, 2)] }))
  editor.selectItems('a', 'b')
  duplicateSelection(editor.getHost())
  expect(rowsOf(editor)).toEqual(['a 0–2, b 2–4', 'new 0–2', 'new 2–4'])
  const copies = editor.items().slice(2)
  expect(copies[0]).toMatchObject({ transform: { x: 1060, y: 440 } })
  // The selection moves on to the copies, so a next command acts on them.
  expect(editor.getHost().selection).toEqual({ kind: 'items', ids: copies.map(({ id }) => id) })
})

test('pasted clips keep their distances, and one without room gets a new row', () => {
  const top = [image('b', 2, 1), image('c', 5, 1), image('d', 13, 1)]
  const editor = createTestHost(project({ main: [video('a', 0, 20)], top }))
  editor.selectItems('c', 'b')
  pasteItems(editor.getHost(), copySelection(editor.getHost()), 10)
  // The earliest clip goes to 10 s. As b and c began 3 s apart, the copy of c belongs at 13 s,
  // where d stands, and so it gets the new row.
  expect(rowsOf(editor).slice(1)).toEqual(['b 2–3, c 5–6, new 10–11, d 13–14', 'new 13–14'])
})

test('copies of clips between two frames keep their distance, and on the main row their order', () => {
  const main = [image('a', 0, 5.01), image('b', 5.01, 1), image('c', 6.01, 2)]
  const editor = createTestHost(project({ main }))
  editor.selectItems('b', 'c')
  const copied = copySelection(editor.getHost())
  duplicateSelection(editor.getHost())
  pasteItems(editor.getHost(), copied, 1)
  // The paste at 1 s falls inside a, so the copies go in after it, at 5.01 s. They last 1 + 2 = 3
  // s, which moves b from 5.01 to 8.01 s and c from 6.01 to 9.01 s.
  expect(rowsOf(editor)).toEqual([
    'a 0–5.01, new 5.01–6.01, new 6.01–8.01, b 8.01–9.01, c 9.01–11.01',
    'new 5.01–6.01',
    'new 6.01–8.01',
  ])
  // The second item is the pasted copy of b, which keeps its original's place on the canvas.
  const [, pasted] = editor.items()
  expect(pasted).toMatchObject({ transform: main[1]!.transform })
})

test('moving left closes the gap before a clip', () => {
  const editor = createTestHost(
    project({ main: [video('a', 0, 9)], top: [image('b', 2, 1), image('c', 5, 1)] }),
  )
  for (const id of ['b', 'c']) {
    editor.selectItems(id)
    moveSelectionLeft(editor.getHost())
  }
  // The order of the moves matters: b goes to 0 first, so c can then close up to its new end at 1
  // s.
  expect(rowsOf(editor)[1]).toBe('b 0–1, c 1–2')
})

test('moving left stops at the first frame after a clip that ends between two', () => {
  const editor = createTestHost(project({ main: [], top: [image('a', 0, 1.01), image('b', 5, 1)] }))
  editor.selectItems('b')
  // With 30 frames a second, the first frame after 1.01 s is number 31, at 31 / 30 = 1.033 s. The
  // second move finds no gap left and makes no edit, hence revision 1.
  for (let time = 0; time < 2; time++) moveSelectionLeft(editor.getHost())
  expect(rowsOf(editor)[1]).toBe('a 0–1.01, b 1.033–2.033')
  expect(editor.store.getSnapshot().revision).toBe(1)
})

test('sound never goes on the main row, and a medium must be open', async () => {
  const pictures = project({ main: [image('a', 0, 3)] })
  const editor = createTestHost(pictures, { opened: new Map([['song', SONG]]) })
  await editor.editor.seek(2)
  insertMediaOnMainRow(editor.getHost(), 'song')
  // Asked for the main row, the song lands at the playhead on a row of its own: 2 + 3 = 5 s.
  expect(rowsOf(editor)).toEqual(['a 0–3', 'new 2–5'])
  expect(() => insertMediaAtPlayhead(editor.getHost(), 'film')).toThrow('Media film is not open')
})

// The pictures end at 2 s, and neither the row effect nor the other sound, both up to 9 s, counts
// as one. From 0.5 s the song is cut to 1.5 s; from 1.9 s it keeps its 3 s.
test.each([
  ['ends with the pictures', 0.5, 'new 0.5–2'],
  ['lasts whole from their end on', 1.9, 'new 1.9–4.9'],
])('music that begins under pictures %s', async (_, start, row) => {
  const rows = { main: [video('a', 0, 2)], fx: [rowEffect('b', 0, 9)], sound: [audio('c', 0, 9)] }
  const editor = createTestHost(project(rows), { opened: new Map([['song', SONG]]) })
  await editor.editor.seek(start)
  insertMusicAtPlayhead(editor.getHost(), 'song')
  expect(rowsOf(editor).at(-1)).toBe(row)
})

test('a clip takes only media of its own sort', () => {
  const host = createTestHost(project({ main: [video('a', 0, 2), image('b', 2, 2)] })).getHost()
  const takenBy = (id: string) =>
    ['video', 'audio', 'image', 'gif'].filter((kind) => canReplaceMedia(host, id, kind))
  // An id that no clip has takes nothing, and doesn't throw.
  expect(['a', 'b', 'gone'].map(takenBy)).toEqual([['video'], ['image', 'gif'], []])
})

test('a drag tells kind and length by its types, and a known address is not imported twice', async () => {
  const editor = createTestHost(project({ main: [] }))
  const dataTransfer = new DataTransfer()
  const payload = { from: 'catalogue', kind: 'audio', url: '/song.mp3', name: 'Song' } as const
  writeMediaDrag({ dataTransfer }, { ...payload, durationTicks: 42 })
  expect([draggedMediaKind(dataTransfer), draggedMediaTicks(dataTransfer)]).toEqual(['audio', 42])
  // The project already holds a medium with this address, so its id comes back and nothing is
  // added.
  expect(await readMediaDrop(editor.getHost(), dataTransfer)).toBe('song')
  writeMediaDrag({ dataTransfer }, { ...payload, url: '/other.mp3' })
  const id = await readMediaDrop(editor.getHost(), dataTransfer)
  // The first three media were there before; exactly one more may follow, the one with the new
  // address.
  expect(editor.getHost().document.media.slice(3)).toMatchObject([{ id, name: 'Song' }])
  // Data that can't be parsed, or that parses but lacks an address, is answered with undefined
  // instead of an error.
  for (const foreign of ['no JSON', '{"from":"library","kind":"video"}']) {
    dataTransfer.setData('application/x-kavrix-media', foreign)
    expect(await readMediaDrop(editor.getHost(), dataTransfer)).toBeUndefined()
  }
})

test('an incomplete import refuses edits and new media alike', async () => {
  const editor = createTestHost(project({ main: [video('a', 0, 2)] }), {
    blockingCodes: ['x', 'y'],
  })
  const refusal = 'Cannot edit an incomplete project import: x, y'
  editor.selectItems('a')
  const host = editor.getHost()
  expect(() => deleteSelection(host)).toThrow(refusal)
  expect(() => host.media.remove('film')).toThrow(refusal)
  // The import reports its refusal through a rejected promise, while the two calls above throw at
  // once.
  await expect(
    host.media.import({ id: 'new', kind: 'image', source: { type: 'url', url: '/n.png' } }),
  ).rejects.toThrow(refusal)
  expect(editor.store.getSnapshot().revision).toBe(0)
})

// At 30 frames a second, 1.01 s is frame 30.3 and lands on frame 30, at 1 s. Times before the
// start go to 0, and those past the end to the last frame, which begins 1/30 s before 2 s.
test.each([
  [-1, 0],
  [1.01, 1],
  [9, 2 - 1 / 30],
])('a seek to %d s lands on a frame of the project', (asked, reached) => {
  const editor = createTestHost(project({ main: [video('a', 0, 2)] }))
  seekToFrame(editor.getHost(), asked)
  expect(editor.editor.getObservation().time).toBe(reached)
})

test.each([
  ['that takes too long is paused', new Error('Native preview readiness timed out'), 1],
  ['that a newer command replaced is left to it', new DOMException('', 'AbortError'), 0],
])('a preview %s', async (_, failure, pauses) => {
  const logged = vi.spyOn(console, 'warn').mockImplementation(() => {})
  onTestFinished(() => logged.mockRestore())
  const { editor } = createTestHost(project({ main: [image('a', 0, 3)] }))
  const pause = vi.spyOn(editor, 'pause')
  // Playing is replaced by a promise that fails at once, so each case turns only on the kind of
  // error.
  Object.assign(editor, { playFor: () => Promise.reject(failure) })
  await playStretch(editor, 1, 1)
  // Both failures leave the playhead at the start of the stretch, and neither reaches the caller.
  // Pausing after an AbortError would stop what the newer command has begun.
  expect([editor.getObservation().time, pause.mock.calls.length]).toEqual([1, pauses])
})
