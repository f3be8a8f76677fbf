/*
 * Checks the document store through its public methods: history, drafts, media changes and queued
 * saves. Small edit factories feed `apply`, `draft` and `amend`, and the tests then look at
 * snapshots, mostly by identity rather than by equal content, because the store's dirty flag and
 * its sharing of unchanged parts both rest on identity. One test drives the store with random
 * actions beside a plain array of states that serves as its model. Refusals are checked by asking
 * for the very same snapshot object as before the call.
 */
import { describe, expect, test } from 'vitest'

import type { EditorDocument, MediaReference } from '../document/index.ts'
import { type ProjectEdit, removeMediaClips, replaceClip, setClipOpacity } from '../edits/index.ts'
import type { Composition, VideoClip } from '../items/index.ts'
import { captions, image, project, randomFrom, seconds, text, video } from '../test-projects.ts'
import { createEditorDocumentStore } from './index.ts'

const media = (id: string, kind: MediaReference['kind'] = 'video'): MediaReference => ({
  id,
  kind,
  source: { type: 'url', url: `/${id}` },
})

const documentOf = (value: Composition): EditorDocument => ({
  format: 'kavrix-editor',
  version: 1,
  project: value,
  media: [media('film'), media('picture', 'image')],
})

const sample = () =>
  createEditorDocumentStore(
    documentOf(project({ main: [video('a', 0, 1), video('b', 1, 1)], titles: [text('t', 0, 1)] })),
  )

/**
 * Returns the project it was given. The store still records it as a step, so an undo after it goes
 * back to the document before.
 */
const nothing: ProjectEdit = (value) => ({ project: value, dropped: [] })

/**
 * Copies just the project and its display and keeps the other parts by reference, which makes it a
 * cheap edit whose result is easy to recognise.
 */
const recolour =
  (backgroundColor: string): ProjectEdit =>
  (value) => ({
    project: { ...value, display: { ...value.display, backgroundColor } },
    dropped: [],
  })

/**
 * Puts a text that starts at zero in the place of the item with this id; start and length are in
 * seconds.
 */
const lengthen =
  (id: string, length: number): ProjectEdit =>
  (value) => ({
    project: replaceClip(value, id, text(id, 0, length)),
    dropped: [],
  })

test('after one edit every other row and item is the very same object', () => {
  const items = Array.from({ length: 5000 }, (_, index) => text(`t${index}`, index, 1))
  const store = createEditorDocumentStore(
    documentOf(project({ main: [], titles: items, other: [text('x', 0, 1)] })),
  )
  const [, before, otherBefore] = store.getSnapshot().document.project.timeline.layers
  store.apply(lengthen('t77', 0.5))
  const [, after, otherAfter] = store.getSnapshot().document.project.timeline.layers
  // Compares position by position and by identity, so an item that was copied with equal content
  // would show up here as changed.
  const changed = after!.clips.filter((item, index) => item !== before!.clips[index])
  expect(changed.map(({ id }) => id)).toEqual(['t77'])
  expect(otherAfter).toBe(otherBefore)
})

test('an edit of the only clip copies neither caption words nor what lies above them', () => {
  const film = video('film', 0, 1, {
    captioned: { words: [{ text: 'Hi', startTicks: 0, endTicks: 1 }] },
  })
  const value = project({ main: [film] }, { captions: captions({ film: [] }) })
  const above = [{ id: 'above', clips: [text('x', 0, 1)] }]
  const timeline = { ...value.timeline, layersAboveCaptions: above }
  const store = createEditorDocumentStore(documentOf({ ...value, timeline }))
  // Picks three parts that the opacity edit has no reason to touch. The words sit inside the
  // edited clip itself, so they show that even a changed clip keeps its unchanged insides.
  const partsOf = ({ captions, timeline }: Composition) => {
    const [clip] = timeline.layers[0]!.clips
    return {
      captions,
      above: timeline.layersAboveCaptions![0],
      words: (clip as VideoClip).captioned!.words,
    }
  }
  const before = partsOf(store.getSnapshot().document.project)
  store.apply((from) => ({ project: setClipOpacity(from, 'film', 0.5), dropped: [] }))
  const after = partsOf(store.getSnapshot().document.project)
  expect(after.captions).toBe(before.captions)
  expect(after.above).toBe(before.above)
  expect(after.words).toBe(before.words)
})

// The model is `states` with `position` as the current entry and `saved` as the last one written.
// Entries before the position can be undone and entries after it redone. The seed and step in each
// message let a failing run be repeated.
test('any order of edits, undo, redo, additions and saves leaves what a plain list of states says', async () => {
  for (let seed = 1; seed <= 20; seed++) {
    const random = randomFrom(seed)
    const store = sample()
    const states = [store.getSnapshot().document]
    let position = 0
    let saved = states[0]
    for (let step = 0; step < 60; step++) {
      // Of the numbers 0 to 10, five apply an edit, two undo, two redo, one amends and one saves.
      const action = random(11)
      if (action < 5) {
        store.apply(action === 0 ? nothing : lengthen('t', 1 + random(9)))
        // Cuts off what could be redone and appends the new state: at position 1 of A, B, C, D, a
        // new E leaves A, B, E and position 2.
        states.splice(++position, Infinity, store.getSnapshot().document)
      } else if (action < 7) {
        store.undo()
        // An undo at the first state does nothing, so the position stops at 0; a redo stops at the
        // last entry in the same way.
        position = Math.max(0, position - 1)
      } else if (action < 9) {
        store.redo()
        position = Math.min(states.length - 1, position + 1)
      } else if (action < 10) {
        store.amend((from) => recolour(`#${step}`)(from).project)
        // An amendment takes the place of the current state. The position stays, and later states
        // can still be redone.
        states[position] = store.getSnapshot().document
      } else {
        // Awaiting the save lets it finish before the next action, so the state at the position is
        // still the one that was written.
        await store.save(() => undefined)
        saved = states[position]
      }
      const { document, dirty, canUndo, canRedo } = store.getSnapshot()
      expect(document, `seed ${seed}, step ${step}`).toBe(states[position])
      expect([dirty, canUndo, canRedo], `seed ${seed}, step ${step}`).toEqual([
        document !== saved,
        position > 0,
        position < states.length - 1,
      ])
    }
  }
})

test('an edit that the reader refuses changes nothing', () => {
  // Both refusals must throw before the store assigns anything, which is why the last line asks
  // for the same snapshot object and not just an equal one.
  const store = sample()
  const before = store.getSnapshot()
  const showGone: ProjectEdit = (value) => ({
    project: replaceClip(value, 'a', video('a', 0, 1, { video: { assetId: 'gone' } })),
    dropped: [],
  })
  expect(() => store.apply(showGone)).toThrow('Missing editor media: gone')
  expect(() => store.replace({})).toThrow('Unsupported editor document format')
  expect(store.getSnapshot()).toBe(before)
})

test('listeners hear of changes, and a change ends the draft', () => {
  const store = sample()
  // Both kinds of listener write to one list, so the order between them is checked too: a commit
  // announces the change first and the end of the draft after it.
  const heard: string[] = []
  const stop = store.subscribe(() => heard.push('change'))
  store.subscribeDraft(() => heard.push(store.getDraft() ? 'draft' : 'no draft'))
  store.draft(recolour('#fff'))
  // The edit throws before the store takes a new draft, so the white one from the line above stays
  // and its listeners hear nothing.
  expect(() =>
    store.draft(() => {
      throw new Error('Refused')
    }),
  ).toThrow('Refused')
  expect(store.getDraft()?.display.backgroundColor).toBe('#fff')
  expect(store.getSnapshot()).toMatchObject({ revision: 0, dirty: false })
  store.apply(recolour('#eee'))
  // After this the undo adds nothing to the list: the change listener is gone, and the draft had
  // already ended, so there is no draft change to announce.
  stop()
  store.undo()
  expect(heard).toEqual(['draft', 'change', 'no draft'])
})

describe('the media of a document', () => {
  test('are added to every state, past and future', () => {
    const store = sample()
    store.apply(recolour('#111'))
    store.apply(recolour('#222'))
    // Leaves one state to undo, one current and one to redo, so the new medium has to reach all
    // three places.
    store.undo()
    store.addMedia(media('new'))
    const mediaIds = () => store.getSnapshot().document.media.map(({ id }) => id)
    store.redo()
    expect(mediaIds()).toEqual(['film', 'picture', 'new'])
    store.undo()
    store.undo()
    expect(mediaIds()).toEqual(['film', 'picture', 'new'])
    expect(() => store.addMedia(media('new'))).toThrow('Media new is already in the project')
  })

  test('that could not be read again are refused at once', () => {
    const store = sample()
    const before = store.getSnapshot()
    // The reference is read before it is added to any state, so the empty name is refused here and
    // not when a saved document is opened later.
    expect(() => store.addMedia({ ...media('x'), name: '' })).toThrow(
      'Invalid editor media name: x',
    )
    expect(store.getSnapshot()).toBe(before)
  })

  test('leave every state with what shows them', () => {
    const store = sample()
    store.apply(recolour('#111'))
    store.removeMedia('film', (value) => removeMediaClips(value, 'film'))
    // The methods are called without the store in front of them. That works because they use the
    // variables of the closure and not `this`.
    for (const step of [store.undo, store.redo]) {
      step()
      const { document } = store.getSnapshot()
      expect(document.media.map(({ id }) => id)).toEqual(['picture'])
      // Both clips of the main row showed the film, so that row stays but is empty, while the
      // title is untouched in the earlier state as well.
      expect(document.project.timeline.layers.map(({ clips }) => clips.length)).toEqual([0, 1])
    }
  })

  // The clips that show the film can be removed, but an item that merely uses it for its look
  // stays behind and would miss it. The second message is thrown by the store's own search through
  // text backgrounds; the first arises before that search.
  test.each([
    [
      'a backdrop',
      image('a', 0, 1, { backdrop: { kind: 'media', assetId: 'film' } }),
      'Missing editor backdrop media: film',
    ],
    [
      'the background of a text',
      text('a', 0, 1, {
        text: {
          value: '',
          runs: [],
          style: {
            fontFamily: 'Arimo',
            backgrounds: [
              {
                around: 'block',
                look: { kind: 'shape', shape: 'rect', texture: { assetId: 'film' } },
              },
            ],
          },
        },
      }),
      'Missing text background media: film',
    ],
  ])('stay while an earlier state has one as %s', (_, item, message) => {
    const store = sample()
    // The item now lies in the history alone: the next edit replaces it in the current document,
    // yet an undo would bring it back. The removal therefore has to fail because of an earlier
    // state.
    store.apply((value) => ({ project: replaceClip(value, 'a', item), dropped: [] }))
    store.apply((value) => ({ project: replaceClip(value, 'a', text('a', 0, 1)), dropped: [] }))
    const before = store.getSnapshot()
    const remove = (value: Composition) => removeMediaClips(value, 'film')
    expect(store.canRemoveMedia('film', remove)).toBe(false)
    expect(() => store.removeMedia('film', remove)).toThrow(message)
    expect(store.getSnapshot()).toBe(before)
    store.undo()
    expect(store.getSnapshot().document.project.timeline.layers[0]!.clips[0]).toEqual(item)
  })
})

describe('saving', () => {
  test('writes one after another what was current when it was asked for', async () => {
    const store = sample()
    const written: string[] = []
    // Keeps the first write open while more edits and a second save come in.
    const release = Promise.withResolvers<void>()
    const write = async ({ project }: EditorDocument) => {
      written.push(project.display.backgroundColor)
      await release.promise
      // The writer gets its own unfrozen copy, so this assignment neither throws nor reaches the
      // store's document.
      project.display.backgroundColor = 'changed by the writer'
    }
    store.apply(recolour('#111'))
    const first = store.save(write)
    store.apply(recolour('#222'))
    const second = store.save(write)
    store.apply(recolour('#333'))
    release.resolve()
    await first
    await second
    expect(written).toEqual(['#111', '#222'])
    // The last write held `#222` while `#333` is current. One undo returns to the very object that
    // was saved, which makes the store clean again; three edits and one undo give revision 4.
    expect(store.getSnapshot().dirty).toBe(true)
    store.undo()
    expect(store.getSnapshot()).toMatchObject({ dirty: false, revision: 4 })
  })

  test('goes on after a failure', async () => {
    const store = sample()
    store.apply(recolour('#111'))
    // The failure belongs to the caller of this save. The queue behind it carries on, and the next
    // save makes the document clean.
    const failed = store.save(() => Promise.reject(new Error('Disk full')))
    const next = store.save(() => undefined)
    await expect(failed).rejects.toThrow('Disk full')
    await next
    expect(store.getSnapshot().dirty).toBe(false)
  })

  test('of a document that was replaced meanwhile leaves the new one clean', async () => {
    const store = sample()
    const release = Promise.withResolvers<void>()
    const save = store.save(() => release.promise)
    // Arrives while the write is still open. When that write ends, the store must not take the old
    // document for the saved one, or the new one would turn dirty.
    store.replace(documentOf(project({ a: [text('x', 0, 2)] })))
    release.resolve()
    await save
    expect(store.getSnapshot()).toMatchObject({ dirty: false, canUndo: false })
    expect(store.duration()).toBe(seconds(2))
  })
})
