/*
 * Runs repairProject on small hand-built projects and checks what survives and what is reported.
 * The builders make clips that are valid unless a test passes a bad field, and `repair` wraps them
 * in a one-row project, collects the issues and flattens the surviving items. The tests go from
 * single removals to the pass limit, a failure that cannot be repaired, and the font change that
 * follows a successful decode.
 */
import {
  type Composition,
  type TimelineItem,
  TICKS_PER_SECOND,
  walkItems,
} from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import type { ImportIssue } from '../issues/index.ts'
import { repairProject } from './index.ts'

const transform = { x: 80, y: 45, width: 160, height: 90 }
const backdrop = { kind: 'blurredSelf', radius: 4 }

/**
 * `fields` is spread last, so a test can replace a default such as `startTicks`. The cast lets
 * deliberately invalid values through the type checker.
 */
function item(kind: string, id: string, fields: object): TimelineItem {
  return {
    kind,
    id,
    startTicks: 0,
    durationTicks: TICKS_PER_SECOND,
    contentInTicks: 0,
    transform,
    ...fields,
  } as TimelineItem
}
const image = (id: string, fields = {}) =>
  item('image', id, { image: { assetId: 'still' }, ...fields })
const video = (id: string, fields = {}) =>
  item('video', id, { video: { assetId: 'film' }, wrap: 'clamp', preservePitch: true, ...fields })
/**
 * The single run covers all five letters of "Hello"; its `end` has to change with the text.
 */
const title = (id: string, style: object) =>
  item('text', id, {
    text: { value: 'Hello', style, runs: [{ start: 0, end: 5, style: {} }] },
    sizing: { mode: 'bounds' },
  })
/**
 * Unlike the other builders this sets no `durationTicks`, and its transform holds only a position.
 */
const group = (id: string, children: TimelineItem[]) => ({
  kind: 'group',
  id,
  startTicks: 0,
  contentInTicks: 0,
  transform: { x: 0, y: 0 },
  children,
})

/**
 * `timeline` and `fields` are spread over the defaults, so a test can add a main row or captions,
 * or break `fps`. The project is built anew for each call because the repair changes it in place.
 */
function repair(clips: object[], timeline: object = {}, fields: object = {}) {
  const assembled = {
    display: { width: 160, height: 90, backgroundColor: '#000000' },
    timeline: { fps: 30, layers: [{ id: 'row', clips }], ...timeline },
    ...fields,
  }
  const issues: ImportIssue[] = []
  const project = repairProject(assembled as Composition, (issue) => issues.push(issue))
  // Only the first row is read, with a group listed before its children. A failed import gives an
  // empty list, not an error.
  const items = [...walkItems(project?.timeline.layers[0]?.clips ?? [])].map((hit) => hit.item)
  return { project, issues, items, ids: items.map(({ id }) => id) }
}

test('a main row with a gap loses its role and keeps its times', () => {
  // Starting at tick 5 leaves a gap before the first clip, which is enough to break the main-row
  // rule.
  const { project, items, issues } = repair([image('a', { startTicks: 5 })], { mainLayerId: 'row' })
  expect(project?.timeline.mainLayerId).toBeUndefined()
  expect(items).toMatchObject([{ startTicks: 5 }])
  const decoder = 'Main-track clip a must start at 0, where the previous clip ends'
  expect(issues).toEqual([
    {
      code: 'importer-failure',
      path: 'timeline.mainLayerId',
      message: `${decoder}; native main role omitted`,
      details: { stage: 'decode', decoder, part: 'mainLayerId' },
    },
  ])
})

// Four faults take four removals, two groups deep. `lut` is optional, so "graded" stays without
// it; `zoom`, `opacity` and `overrides` are not, so those three clips go while both groups remain.
test('a bad field costs the field where a clip can do without it, and otherwise the clip', () => {
  const nested = [
    image('graded', { lut: { assetId: 7 } }),
    image('shrunk', { zoom: { factor: 0.5 } }),
    image('dim', { opacity: 2 }),
    item('lottie', 'icon', {
      lottie: { assetId: 'waves' },
      wrap: 'clamp',
      overrides: [{ kind: 'fill', path: 'Sheen', paint: { stops: [] } }],
    }),
  ]
  const { ids, items, issues } = repair([group('outer', [group('inner', nested) as TimelineItem])])
  expect(ids).toEqual(['outer', 'inner', 'graded'])
  expect(items[2]).not.toHaveProperty('lut')
  expect(issues.map(({ details }) => details)).toMatchObject([
    { part: 'lut', clipId: 'graded' },
    { part: 'item', clipId: 'shrunk', type: 'image' },
    { part: 'item', clipId: 'dim', type: 'image' },
    { part: 'item', clipId: 'icon', type: 'lottie' },
  ])
})

// Two clips carry a backdrop but only one issue is expected, since the field is cleared throughout
// the group in one removal.
test('backdrops inside a group go, and the group stays', () => {
  const { items, ids, issues } = repair([
    group('g', [video('a', { backdrop }), video('b', { backdrop })]),
  ])
  expect(ids).toEqual(['g', 'a', 'b'])
  expect(items.filter((kept) => 'backdrop' in kept)).toEqual([])
  expect(issues.map(({ message }) => message)).toEqual([
    'A scene backdrop belongs to a main-layer clip; backdrop omitted',
  ])
})

test('captions, the palette, the backdrop and a repeated row each go alone', () => {
  // The row repeats the id "row" that `repair` gives its own layer, and is the one expected to go.
  const layersAboveCaptions = [{ id: 'row', clips: [] }]
  const { project, items, issues } = repair(
    [video('a', { captioned: {} })],
    { layersAboveCaptions, backdrop: { kind: 'plaid' } },
    { palette: 3 },
  )
  // Sorted, so the test does not depend on which fault the decoder names first.
  expect(issues.map(({ details }) => details?.part).toSorted()).toEqual([
    'backdrop',
    'captions',
    'layer',
    'palette',
  ])
  expect(project?.timeline.layersAboveCaptions).toEqual([])
  expect(items).toEqual([video('a')])
})

// The limit is 64 removals. At 63 the next decode succeeds in time; at 64 the project is clean one
// pass too late; at 65 a bad clip is still left on the last pass.
test.each([
  [63, undefined],
  [64, 'Decoder repair did not converge'],
  [65, 'Imported project does not decode: '],
])('%d bad clips end with the failure %s', (count, failure) => {
  const { project, issues } = repair(
    Array.from({ length: count }, (_, index) => image(`bad-${index}`, { opacity: 'half' })),
  )
  expect(project === undefined).toBe(failure !== undefined)
  // In the passing case the last issue is simply the report of the last removed image.
  expect(issues.at(-1)?.message).toContain(failure ?? '; image omitted')
})

test('a failure that names no removable part ends the import', () => {
  // `fps` sits under `timeline` but belongs to no removable part, so the first failure is final
  // and is reported at its own path.
  const { project, issues } = repair([], { fps: -1 })
  expect(project).toBeUndefined()
  expect(issues).toMatchObject([{ path: 'timeline.fps', details: { stage: 'decode' } }])
})

test('system fonts give way to hosted ones, reported once for each family', () => {
  // Two clips share Verdana and one names no family: three changed texts, but two reports.
  const { items, issues } = repair([
    title('a', { fontFamily: 'Verdana' }),
    title('b', { fontFamily: 'Verdana' }),
    title('c', {}),
  ])
  expect(items).toMatchObject(
    ['Noto Sans', 'Noto Sans', 'Arimo'].map((fontFamily) => ({ text: { style: { fontFamily } } })),
  )
  expect(issues.map(({ message }) => message)).toEqual([
    'Font family "Verdana" is a system family; the project now names the hosted family it draws with, "Noto Sans"',
    'A text names no font family; the project now names the family it is drawn with, "Arimo"',
  ])
})
