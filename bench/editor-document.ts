/**
 * What edits cost in a large project: 5,000 items, most of them on the main row, and 20,000 caption
 * words. Run with `node --expose-gc bench/editor-document.ts`.
 */
import {
  createEditorDocumentStore,
  type EditorDocumentStore,
  placeItem,
  removeItems,
  removeMediaClips,
  replaceClip,
  type VideoClip,
} from '@kavrix/editor-document'

import { largeDocument, MAIN_ITEMS, TEXT_ITEMS, videoClip, WORDS } from './editor/large-document.ts'
import { medianOf } from './report.ts'

const HISTORY_STEPS = 500

/**
 * The limit is only printed; exceeding it fails nothing. `run` has to be synchronous, as a
 * returned promise would not be awaited.
 */
function measure(title: string, limit: string, rounds: number, run: (round: number) => void): void {
  const times: number[] = []
  for (let round = 0; round < rounds; round++) {
    const start = performance.now()
    run(round)
    times.push(performance.now() - start)
  }
  const worst = Math.max(...times).toFixed(1)
  console.log(
    `${title.padEnd(44)} ${medianOf(times).toFixed(2)} ms (worst ${worst}), wanted ${limit}`,
  )
}

/**
 * Finding the clip by its id is part of the timed work. The clip is replaced by a copy and not
 * changed in place.
 */
function changeOpacity(store: EditorDocumentStore, id: string, opacity: number): void {
  store.apply((project) => {
    const clip = project.timeline.layers[0]!.clips.find((item) => item.id === id) as VideoClip
    return { project: replaceClip(project, id, { ...clip, opacity }), dropped: [] }
  })
}

/**
 * The id differs for each round, so the inserted items stay distinct and can be removed by name
 * later.
 */
function insertFirst(store: EditorDocumentStore, round: number): void {
  const item = { ...videoClip(0), id: `new-${round}` }
  store.apply((project) => placeItem(project, { kind: 'layer', layerId: 'main' }, item))
}

/**
 * Kept as text so that each store below is built from a document of its own. Opening is timed
 * together with the parse.
 */
const json = JSON.stringify(largeDocument())
console.log(
  `${MAIN_ITEMS + TEXT_ITEMS} items, ${WORDS} words, ${(json.length / 1e6).toFixed(1)} MB`,
)
measure('open', 'under 400 ms', 5, () => createEditorDocumentStore(JSON.parse(json)))

const store = createEditorDocumentStore(JSON.parse(json))
// Steps of 37 spread the changes over the row: round 3 changes clip-111.
measure('change one property', 'under 8 ms', 100, (round) =>
  changeOpacity(store, `clip-${(round * 37) % MAIN_ITEMS}`, round / 100),
)
// Picks by position, up to 99 * 31 = 3069, so the main row needs at least 3,070 clips.
measure('draft a change of one property', 'under 8 ms', 100, (round) => {
  store.draft((project) => {
    const clip = project.timeline.layers[0]!.clips[round * 31] as VideoClip
    return { project: replaceClip(project, clip.id, { ...clip, opacity: 0.5 }), dropped: [] }
  })
})
measure('insert at the front, everything moves', 'under 16 ms', 50, (round) =>
  insertFirst(store, round),
)
// Undoes the insertions in reverse: round 0 removes new-49, which was put in front last, so the
// removed item is the first one each time.
measure('remove the first item, everything moves', 'under 16 ms', 50, (round) => {
  store.apply((project) => removeItems(project, [`new-${49 - round}`]))
})
// The measurements above have applied 200 changes, twice as many as are undone here.
measure('undo', 'under 2 ms', 100, () => store.undo())
measure('length of the project', '', 100, () => store.duration())

/**
 * Without `--expose-gc` the collections are skipped and the figure includes garbage. The store is
 * created before the first reading, so only what `work` adds is counted.
 */
function heapAfter(work: (store: EditorDocumentStore) => void): number {
  const fresh = createEditorDocumentStore(JSON.parse(json))
  globalThis.gc?.()
  const before = process.memoryUsage().heapUsed
  work(fresh)
  globalThis.gc?.()
  const used = (process.memoryUsage().heapUsed - before) / 1e6
  // Read last, so that the store cannot be collected before it is measured.
  return fresh.getSnapshot().canUndo ? used : Number.NaN
}

/**
 * Steps of 7 reach another clip each time until the row is used up: step 499 stands for number
 * 3,493.
 */
const propertySteps = heapAfter((fresh) => {
  for (let step = 0; step < HISTORY_STEPS; step++) {
    changeOpacity(fresh, `clip-${(step * 7) % MAIN_ITEMS}`, step / HISTORY_STEPS)
  }
})
console.log(
  `${HISTORY_STEPS} undo steps of one property: ${propertySteps.toFixed(0)} MB, wanted under 200 MB`,
)
const rippleSteps = heapAfter((fresh) => {
  for (let step = 0; step < HISTORY_STEPS; step++) insertFirst(fresh, step)
})
console.log(`${HISTORY_STEPS} undo steps that each move every item: ${rippleSteps.toFixed(0)} MB`)

/**
 * 100 changes and the opened document make the 101 states named below.
 */
const edited = createEditorDocumentStore(JSON.parse(json))
for (let step = 0; step < 100; step++) changeOpacity(edited, `clip-${step}`, step / 100)
// A single round, because the medium can be removed only once; the median and the worst are then
// the same time.
measure('remove a medium with 200 clips from 101 states', '', 1, () => {
  edited.removeMedia('film-3', (project) => removeMediaClips(project, 'film-3'))
})
