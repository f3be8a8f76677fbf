/*
 * Runs long chains of random edits through the store and checks after each accepted one that the
 * document still parses and that its videos stay on whole frames. The first test then walks back
 * through the history by undo. The second gives clips transitions before each edit and compares
 * what the edit reports as dropped with what really disappeared, while one locked row must survive
 * untouched. Seeds make the runs repeatable, and counters at the end make sure that enough edits
 * took effect.
 */
import { expect, test } from 'vitest'

import { parseComposition } from '../composition/index.ts'
import { type EditResult, setTransition } from '../edits/index.ts'
import { walkItems } from '../evaluation/index.ts'
import { allLayers, type Composition, isVisualClip } from '../items/index.ts'
import { crossFade, randomFrom, text } from '../test-projects.ts'
import { createEditorDocumentStore } from './index.ts'
import {
  expectWholeFrames,
  randomDocument,
  randomEdit,
  randomWideEdit,
} from './testing/random-edits.ts'

/** The last one once left a video between two frames. */
const SEEDS = [...Array(40).keys(), 86]

test('whatever is edited, the document stays valid, and undo leads back to the first one', () => {
  let applied = 0
  for (const seed of SEEDS) {
    const random = randomFrom(seed)
    const store = createEditorDocumentStore(randomDocument(random))
    const states = [store.getSnapshot().document]
    for (let step = 0; step < 40; step++) {
      const place = `seed ${seed}, step ${step}`
      // The edit is chosen from the last accepted state, which is also the store's current one, so
      // its ids mostly name items that exist.
      const edit = randomEdit(random, states.at(-1)!.project, `n${step}`)
      try {
        store.apply(edit)
      } catch (error) {
        // An edit may refuse with a plain error, but what it does not refuse must be sound.
        if ((error as Error).name !== 'Error') throw new Error(place, { cause: error })
        // A refused edit leaves the store as it was, so no state is recorded for it.
        continue
      }
      applied++
      const { document } = store.getSnapshot()
      parseComposition(structuredClone(document.project))
      expectWholeFrames(document.project, place)
      states.push(document)
    }
    // The newest state comes first, and each undo leads to the next one in the list. The undo
    // after the first state finds an empty history and does nothing.
    for (const state of states.toReversed()) {
      expect(store.getSnapshot().document).toBe(state)
      store.undo()
    }
  }
  // With 41 seeds this asks for more than 410 of the 1640 attempts, so the test cannot pass
  // because nearly every edit was refused.
  expect(applied).toBeGreaterThan(SEEDS.length * 10)
})

type Random = (limit: number) => number

/** A document with a row above the captions and a locked one. */
function randomLockedDocument(random: Random) {
  const document = randomDocument(random)
  const { timeline } = document.project
  const lockedIndex = random(timeline.layers.length)
  const layers = timeline.layers.map((layer, index) =>
    index === lockedIndex ? { ...layer, locked: true } : layer,
  )
  // The two texts meet at second 4, so this row can hold a transition as well.
  const layersAboveCaptions = [{ id: 'above', clips: [text('up', 2, 2), text('over', 4, 1)] }]
  const project = { ...document.project, timeline: { ...timeline, layers, layersAboveCaptions } }
  return { ...document, project }
}

/** Gives a transition to every clip that can have one. */
function joinClips(project: Composition): EditResult {
  let joined = project
  for (const { id } of allLayers(project).flatMap(({ clips }) => clips)) {
    try {
      // Builds on the transitions set so far; one that is refused leaves the earlier ones in
      // place.
      joined = setTransition(joined, id, crossFade(0.2))
    } catch {
      // It meets no other clip, or its row is locked.
    }
  }
  return { project: joined, dropped: [] }
}

/** For every item at any depth, whether it has a transition. */
function transitionsOf(project: Composition): Map<string, boolean> {
  const items = allLayers(project).flatMap(({ clips }) => [...walkItems(clips)])
  return new Map(
    items.map(({ item }) => [item.id, isVisualClip(item) && item.transitionOut !== undefined]),
  )
}

test('no edit loses a transition without a word, and none changes a locked row', () => {
  let dropped = 0
  for (let seed = 0; seed < 40; seed++) {
    const random = randomFrom(seed)
    const store = createEditorDocumentStore(randomLockedDocument(random))
    for (let step = 0; step < 40; step++) {
      const place = `seed ${seed}, step ${step}`
      // Transitions are put back before each step, since the edits of earlier steps may have
      // removed them.
      const { project: before } = store.apply(joinClips)
      const newId = `n${step}`
      const edit = (random(2) ? randomEdit : randomWideEdit)(random, before, newId)
      let told: string[]
      try {
        told = store.apply(edit).dropped.map(({ clipId }) => clipId)
      } catch (error) {
        if ((error as Error).name !== 'Error') throw new Error(place, { cause: error })
        continue
      }
      dropped += told.length
      const after = store.getSnapshot().document.project
      parseComposition(structuredClone(after))
      expectWholeFrames(after, place)

      const held = transitionsOf(after)
      // The right part of a cut clip takes the transition along under its new id.
      const isMoved = [...held.keys(), ...told].some(
        (id) => id.startsWith(newId) && (held.get(id) || told.includes(id)),
      )
      for (const [id, hadOne] of transitionsOf(before)) {
        // An item that is gone altogether gives undefined and not false, so removing a clip does
        // not count as losing its transition.
        const isLost = hadOne && held.get(id) === false
        if (isLost && !isMoved) expect(told, `${place}: ${id}`).toContain(id)
      }
      // The other direction: what was reported as dropped must not still be there.
      for (const id of told) expect(held.get(id), `${place}: ${id}`).not.toBe(true)

      const locked = allLayers(before).find((layer) => layer.locked)
      // `toContain` compares by identity, so the row must be the very same object and not an equal
      // copy.
      expect(allLayers(after), place).toContain(locked)
    }
  }
  // Without enough reported losses the checks above would have had nothing to compare.
  expect(dropped).toBeGreaterThan(50)
})
