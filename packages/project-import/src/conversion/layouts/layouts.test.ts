/*
 * Checks how saved clips joined by a layout link turn into one item: an owner whose linked copies
 * become its cells or its blurred fill, and the cases where a copy stays a clip or raises an
 * issue. Most tests build saved rows from the shared fixtures, pass them to `convert` and compare
 * the remaining item ids with the issue codes. A copy that was taken over shows by its id missing
 * from `items`. Variations are spread into new records, so the fixtures themselves stay unchanged
 * between tests.
 */
import { expect, test } from 'vitest'

import type { SavedRecord } from '../../saved-values.ts'
import { clip, convert, effect, image, mainRow, row, video } from '../testing/saved-projects.ts'

/**
 * The clips share group `g`, and only the cell id `top` makes a main clip, which is also the one
 * left audible. `fields` is spread last, so passing `data` replaces the whole link and has to
 * repeat it.
 */
const linked = (id: string, cellId: string, fields: SavedRecord = {}, span = [0, 2]) =>
  video(id, span, {
    muted: cellId !== 'top',
    data: { layoutLink: { groupId: 'g', cellId, isMain: cellId === 'top' } },
    ...fields,
  })
const owner = linked('owner', 'top')
const cell = linked('cell', 'bottom', { style: { position: [500, 750] } })
/**
 * Gives one blur pass per radius, each with an id of its own: `fill(30, 20)` has `pass-0` with 30
 * and `pass-1` with 20.
 */
const fill = (...radii: number[]) =>
  linked('fill', '_bg', {
    effects: radii.map((uBlurRadius, index) =>
      effect('background_blur', { uBlurRadius }, `pass-${index}`),
    ),
  })

test('copies become the cells and the blurred fill of their owner', () => {
  const outlined = { ...cell, effects: [effect('clip_stroke', { uStyle: 1, uThickness: 2 })] }
  const { items, codes } = convert([
    row('fill', [fill(30, 30)]),
    mainRow([owner]),
    row('cells', [outlined]),
  ])
  expect([Object.keys(items), codes]).toEqual([['owner'], []])
  // Two equal passes of 30 come out as one radius of 30, not 60. The outline saved with style 1
  // and thickness 2 is expected as a stroke of width 3.
  expect(items.owner).toMatchObject({
    backdrop: { kind: 'blurredSelf', radius: 30 },
    layout: { cells: [{ transform: { y: 750 }, stroke: { width: 3 } }] },
  })
})

// The last two columns are the codes in order and the ids that remain beside the owner. An audible
// copy is still taken over, so its last list is empty, while a repeated cell id leaves both clips
// in place.
test.each<[string, SavedRecord[], string[], string[]]>([
  ['unequal blur passes', [fill(30, 20)], ['layout-blur-invalid'], []],
  ['an audible copy', [{ ...cell, muted: false }], ['layout-duplicate-difference'], []],
  [
    'a repeated cell',
    [cell, linked('again', 'bottom')],
    ['invalid-layout-link'],
    ['cell', 'again'],
  ],
  [
    'a copy in a group of its own',
    [cell, clip('CustomGroupClip', 'group', [0, 2], { groupClips: ['cell'] })],
    ['layout-group-placement'],
    ['group', 'cell'],
  ],
])('%s is reported', (_case, copies, found, kept) => {
  const { items, codes } = convert([mainRow([owner]), row('copies', copies)])
  expect(codes).toEqual(found)
  expect(Object.keys(items)).toEqual(['owner', ...kept])
})

test('a difference is named by its path, and the ids of passes are none', () => {
  const withLook = (saved: SavedRecord, id: string) => ({
    ...saved,
    filters: [{ id, filterId: 'SUNSET' }],
  })
  const faint = linked('cell', 'bottom', { style: { alpha: 0.5 } })
  const { issues } = convert([
    mainRow([withLook(owner, 'one')]),
    row('copies', [withLook(faint, 'two')]),
  ])
  // An array in `toMatchObject` also fixes the length, so a second issue about the filter ids
  // `one` and `two` would fail here.
  expect(issues).toMatchObject([
    {
      path: 'timeline.layers[1].clips[0].style.alpha',
      message: expect.stringMatching(/owner=undefined duplicate=0\.5; the copy is drawn as a cell/),
    },
  ])
})

test('a cell saved without a size takes the measured one, like its owner', () => {
  // The saved style is spread first, so the cell keeps its position and loses only its size.
  const unsized = [owner, cell].map((saved) => ({
    ...saved,
    style: { ...(saved.style as SavedRecord), width: 0, height: 0 },
  }))
  const size = { width: 640, height: 360 }
  const { items, codes } = convert([mainRow([unsized[0]!]), row('cells', [unsized[1]!])], {
    sizes: { owner: size, cell: size },
  })
  expect(codes).toEqual([])
  expect(items.owner).toMatchObject({ transform: size, layout: { cells: [{ transform: size }] } })
})

test('the issues of a copy appear only when it stays a clip', () => {
  const masked = [owner, cell].map((saved) => ({ ...saved, clipMasks: [{}] }))
  const maskedPaths = (...others: SavedRecord[]) =>
    convert([mainRow([masked[0]!, ...others]), row('copies', [masked[1]!])])
      .issues.filter(({ code }) => code === 'sdk-only-clip-mask')
      .map(({ details }) => details?.clipId)
  expect(maskedPaths()).toEqual(['owner'])
  // The image starts at 1 s, inside the owner's [0, 2] on the same main row. With that overlap the
  // copy stays a clip, and its own mask issue appears beside the owner's.
  expect(maskedPaths(image('overlapping', [1, 3]))).toEqual(['owner', 'cell'])
})

test('owners that share a link take the copies of their own time', () => {
  const copies = [linked('late', 'bottom', {}, [2, 4]), linked('stray', 'bottom', {}, [5, 6])]
  const { items, codes } = convert([
    mainRow([owner, linked('second', 'top', {}, [2, 4])]),
    row('copies', copies),
  ])
  // `late` shares [2, 4] with the second owner, so the first ends up without cells. `stray` at [5,
  // 6] matches neither owner and remains a clip.
  expect(codes).toEqual(['layout-several-owners', 'orphan-layout-cells'])
  expect(items).toMatchObject({
    owner: { layout: { cells: [] } },
    second: { layout: { cells: [{}] } },
    stray: {},
  })
})

// The logo's row lies between those of the owner and the cell and overlaps both in time, so
// drawing the cell with its owner changes its order against that one clip.
test('a cell that now draws on the other side of a clip says so', () => {
  const { issues } = convert([
    mainRow([owner]),
    row('logo', [image('logo', [1, 2])]),
    row('cells', [cell]),
  ])
  expect(issues).toMatchObject([
    { message: expect.stringContaining('cell above 1 concurrent clip;') },
  ])
})

// Both copies link to `bottom`, but the assignment names only `cell`, which settles the choice.
// Without it, two copies of one cell both stay, as in the repeated cell case above.
test('a copy that the owner no longer assigns stays a clip', () => {
  const assigning = linked('owner', 'top', {
    data: {
      layoutLink: { groupId: 'g', cellId: 'top', isMain: true },
      layoutGroup: { cellAssignments: [{ cellId: 'bottom', duplicateClipId: 'cell' }] },
    },
  })
  const { items, codes } = convert([
    mainRow([assigning]),
    row('copies', [linked('stale', 'bottom'), cell]),
  ])
  expect([Object.keys(items), codes]).toEqual([['owner', 'stale'], ['orphan-layout-cells']])
})

// Both calls use a clip that links to a group named after itself; only `layoutId` differs, and `3`
// is the one reported.
test('off the main track, only the link of a plain full-frame clip is no loss', () => {
  const codesWith = (layoutId: string) => {
    const cellAssignments = [{ cellId: '2_1', duplicateClipId: 'insert' }]
    const data = {
      layoutLink: { groupId: 'insert', cellId: '2_1', isMain: true },
      layoutGroup: { layoutId, mainCellId: '2_1', cellAssignments },
    }
    return convert([mainRow([owner]), row('above', [video('insert', [0, 2], { data })])]).codes
  }
  expect([codesWith('2'), codesWith('3')]).toEqual([[], ['layout-unlinked-off-main-track']])
})

// Here the owner is a member of the group too, not just its copy, and both remain as separate
// items.
test('a group keeps the copies of a layout that the document would refuse inside it', () => {
  const group = clip('CustomGroupClip', 'group', [0, 2], { groupClips: ['owner', 'cell'] })
  const { items, issues } = convert([mainRow([owner]), row('copies', [cell, group])])
  expect(Object.keys(items)).toEqual(['group', 'owner', 'cell'])
  expect(items.owner).not.toHaveProperty('layout')
  expect(issues).toMatchObject([{ message: expect.stringMatching(/the layout link is lost$/) }])
})

// The caption names the cell, which is gone once the owner takes it over, so its words are
// expected on the owner.
test('the caption of a copy is drawn by its owner', () => {
  const caption = clip('CaptionClip', 'caption', [0, 2], {
    subtitles: [{ text: 'Hello', start: 0, end: 500 }],
    data: { videoClipId: 'cell' },
  })
  const { items, codes } = convert([
    mainRow([owner]),
    row('cells', [cell]),
    row('words', [caption]),
  ])
  expect(codes).toEqual(['caption-owner-rerouted', 'font-family-migrated'])
  expect(items.owner).toMatchObject({ captioned: { words: [{ text: 'Hello' }] } })
})
