/*
 * Checks that framings written into a clip document read back as the same layout, crops and
 * boundaries, and that only the intended clips change. Most tests build a small document from
 * shots, reframe one scene through completeFraming and frameScene, and inspect the result. Split
 * screens made of cell copies get their own cases, since they carry no layout preset and have to
 * be recognised by their boxes.
 */
import { type EditorDocument, readEditorDocument } from '@kavrix/editor-document'
import { layoutOf } from '@kavrix/editor-document/testing'
import { expect, it } from 'vitest'

import { buildFramingLayout, cropToRegion } from '../../../editor/framing/edits/index.ts'
import { framingLayouts } from '../../../editor/framing/layouts/index.ts'
import { hookTeaserId } from '../../hook/index.ts'
import { type LayoutFraming, presetCellRegions } from '../../layouts/geometry/index.ts'
import { UNSEEN } from '../scenes/index.ts'
import { sceneSpanOf, sceneTrackClips } from '../source/scene-track-clips.ts'
import { clipDocumentOf, clipNamed, shot } from '../testing/test-clips.ts'
import { framingFromDocument, peopleScenesFromDocument } from './read-framing.ts'
import { completeFraming, frameScene, restoreScene } from './write-framing.ts'

const WIDE = 16 / 9

function sceneOf(document: EditorDocument, index: number) {
  const scenes = sceneTrackClips(document).map(sceneSpanOf)
  return { scene: scenes[index]!, scenes }
}

/**
 * Layout 5 with no regions is the default, so a test names only what matters to it. Passing the
 * result through readEditorDocument means the assertions see a document as it is read, not the raw
 * edit.
 */
function reframed(document: EditorDocument, index: number, wanted: Partial<LayoutFraming>) {
  const { display } = document.project
  const framing = completeFraming({ layoutId: '5', regions: {}, ...wanted }, UNSEEN, WIDE, display)
  return readEditorDocument(frameScene(document, sceneOf(document, index), framing, WIDE))
}

/**
 * A clip without a layout field reads as a dash, so a row of five clips joins into a string such
 * as -5---.
 */
const presetsOf = ({ project }: EditorDocument) =>
  project.timeline.layers[0]!.clips.map((clip) => ('layout' in clip ? clip.layout?.presetId : '-'))

/**
 * The crop keeps 0.31640625 of the source's width and 0.5 of its height. On a 16:9 source that is
 * a shape of 1.125, the same as 1080 by 960, so nothing is stretched.
 */
const half = (y: number, left: number) => ({
  transform: { x: 540, y, width: 1080, height: 960 },
  crop: { left, top: 0.25, right: 0.68359375 - left, bottom: 0.25 },
})

const SPLIT_BY_COPIES = clipDocumentOf({
  main: [shot('a', 0, 4, 10, half(1440, 0.5))],
  cells: [shot('upper', 0, 4, 10, half(480, 0.125))],
})

it('frames one scene and its teaser, whatever the frame rate, and nothing else', () => {
  const document = clipDocumentOf(
    {
      main: [
        shot(hookTeaserId, 0, 1, 1),
        shot('late', 1, 2, 20.04),
        shot('early', 3, 2.04, 0),
        shot('next', 5.04, 2, 2.04),
        shot('outro', 7.04, 2, 0, { video: { assetId: 'outro' } }),
      ],
    },
    { fps: 25 },
  )
  // The scenes count in timeline order: late, early, next. The teaser starts at second 1 of the
  // source, inside early's 0 to 2.04, so it changes with index 1. The outro also starts at 0 but
  // comes from another asset, and stays as it was.
  expect([0, 1, 2].map((index) => presetsOf(reframed(document, index, {})).join(''))).toEqual([
    '-5---',
    '5-5--',
    '---5-',
  ])
})

it('fills a display of another shape without stretching', () => {
  const document = clipDocumentOf({ main: [shot('a', 0, 4, 10)] }, { width: 720, height: 900 })
  const clip = clipNamed(reframed(document, 0, { layoutId: '11' }), 'a')
  expect(clip.transform).toMatchObject({ x: 360, width: 720 })
  expect(clip.backdrop).toEqual({ kind: 'blurredSelf', radius: 30 })
  for (const { transform, crop } of [clip, ...clip.layout!.cells]) {
    const { width, height } = cropToRegion(crop)
    // Crops are fractions of the source, so their ratio has to be multiplied by the source's
    // aspect before it compares with the box on the display.
    expect((width / height) * WIDE).toBeCloseTo(transform.width / transform.height)
  }
})

it('reads back moved boundaries, and replaces a crop that lies outside the source', () => {
  // With the boundary at 0.6 the upper cell is 1080 by 1152, a shape of 0.9375. The first region
  // has that shape already, so its x survives. The second reaches to 1.4, past the source's edge,
  // and is replaced.
  const regions = {
    '5_1': { x: 0.125, y: 0, width: 0.263671875, height: 0.5 },
    '5_2': { x: 0.9, y: 0, width: 0.5, height: 0.5 },
  }
  const read = framingFromDocument(reframed(SPLIT_BY_COPIES, 0, { regions, splits: [0.6] }), 10)!
  expect(read.splits![0]).toBeCloseTo(0.6)
  expect(read.regions['5_1']!.x).toBeCloseTo(0.125)
  expect(read.regions['5_2']!.x).toBeCloseTo(0.3391)
})

it('gives each cell its own crop in every layout that the editor made', () => {
  for (const layout of framingLayouts) {
    const display = { width: 1080, height: 1920 }
    const framing = buildFramingLayout(layout, display, { width: 1920, height: 1080 })
    const read = framingFromDocument(clipDocumentOf({ main: [shot('a', 0, 4, 0, framing)] }), 0)!
    // Boundaries that stand where the template puts them must not be reported as moved.
    expect(read).not.toHaveProperty('splits')
    for (const [cell, { x }] of Object.entries(presetCellRegions(layout.id, WIDE).regions)) {
      expect(read.regions[cell]!.x, cell).toBeCloseTo(x)
    }
  }
})

it('recognises a split screen made of copies, and takes its cells for people', () => {
  expect(framingFromDocument(SPLIT_BY_COPIES, 10)).toMatchObject({
    layoutId: '5',
    regions: { '5_1': { x: 0.125 }, '5_2': { x: 0.5 } },
  })
  // No clip covers second 30, so the second span has no framing to read and counts as unseen.
  const spans = [10, 30].map((start) => ({ start, end: start + 4 }))
  const kinds = peopleScenesFromDocument(SPLIT_BY_COPIES, spans).map(({ kind }) => kind)
  expect(kinds).toEqual(['people', 'camera'])
})

it('drops cell copies for a new layout, and brings them back once, cut as the scene now is', () => {
  expect(layoutOf(reframed(SPLIT_BY_COPIES, 0, { layoutId: '9' }).project).cells).toBe('')

  // The new cut starts at second 11, inside the 10 to 14 of the original shot, so its framing is
  // found by cover and not by an equal start.
  const cut = reframed(clipDocumentOf({ main: [shot('b', 0, 2, 11)], cells: [] }), 0, {
    layoutId: '9',
  })
  const restore = (document: EditorDocument) =>
    readEditorDocument(restoreScene(document, sceneOf(cut, 0), SPLIT_BY_COPIES))
  // Restoring twice shows that the copy added the first time is taken out before it is added
  // again.
  const restored = restore(restore(cut))
  expect(layoutOf(restored.project)).toEqual({ main: 'b 0–2', cells: 'b-upper 0–2' })
  expect(clipNamed(restored, 'b')).toEqual(shot('b', 0, 2, 11, half(1440, 0.5)))
})
