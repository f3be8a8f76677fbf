import { describe, expect, it } from 'vitest'

import { clearOtherCellsOfFaces, placeOverlayFaceCell } from './face-placement.ts'
import { rankLayoutsForScene, splitRecommendedLayouts } from './layout-ranking.ts'
import { cellShots, type CropRegion, layoutTemplateById } from './layout-templates.ts'
import { personCrop } from './person-crop.ts'
import { resizeFromCorner } from './region-moves.ts'
import { defaultCellRegions, fitRegionsToShots, presetCellRegions } from './region-shapes.ts'
import { stackedShots, stackedSplitsOf } from './stacked-splits.ts'

const WIDE = 16 / 9
const box = (x: number, y: number, width: number, height: number) => ({ x, y, width, height })
const numbersOf = ({ x, y, width, height }: CropRegion) =>
  [x, y, width, height].map((value) => Number(value.toFixed(4)) + 0)

describe('regions', () => {
  it.each([
    [defaultCellRegions('2', WIDE), '2_1', [0.3418, 0, 0.3164, 1]],
    [defaultCellRegions('7', WIDE), '7_3', [0, 0.1708, 1, 0.6584]],
    [defaultCellRegions('5', 9 / 16), '5_1', [0, 0.25, 1, 0.5]],
    [presetCellRegions('11', 4 / 3), '11_1', [0.025, 0.2703, 0.5625, 0.4219]],
  ])('take the shape of their cell %#', ({ regions }, cell, expected) => {
    expect(numbersOf(regions[cell]!)).toEqual(expected)
  })

  it('share a source out in rows or in columns, whichever shows more', () => {
    const spread = (id: string) => fitRegionsToShots(cellShots(id).slice(1), WIDE)
    expect(numbersOf(spread('8')['8_3']!)).toEqual([0.2891, 0.3333, 0.4219, 0.3333])
    expect(numbersOf(spread('6')['6_3']!)).toEqual([0.5, 0.2366, 0.5, 0.5267])
  })

  it.each([
    ['top-left', -0.1, [0.3, 0.0222, 0.3, 0.5333]],
    ['top-right', 0.5, [0.4, 0, 0.3125, 0.5556]],
    ['bottom-right', 0.5, [0.4, 0.2, 0.45, 0.8]],
    ['bottom-left', 0.5, [0.52, 0.2, 0.08, 0.1422]],
  ] as const)('resize from the %s corner about the opposite one', (corner, dx, expected) => {
    const region = box(0.4, 0.2, 0.2, 0.2 / 0.5625)
    const resized = resizeFromCorner(region, corner, dx, cellShots('9')[0]!, WIDE)
    expect(numbersOf(resized)).toEqual(expected)
  })
})

it('tells moved row boundaries from those of the template', () => {
  const splitsAt = (y: number) =>
    stackedSplitsOf(layoutTemplateById('5')!, [box(0, y, 1, 1920 - y), box(0, 0, 1, y)])
  expect([splitsAt(960.5), splitsAt(1152), splitsAt(0)]).toEqual([undefined, [0.6], undefined])

  const rows = layoutTemplateById('6')!
  expect(stackedShots(rows, [0.2, 0.5]).map(({ destination }) => numbersOf(destination))).toEqual([
    [0, 0, 1, 0.2],
    [0, 0.2, 1, 0.3],
    [0, 0.5, 1, 0.5],
  ])
  expect(stackedShots(rows, [0.5])).toBe(rows.shots)
})

describe('faces', () => {
  const face = box(0.3, 0.3, 0.1, 0.2)

  it('get head and shoulders, narrowed halfway to a neighbour but never into the face', () => {
    const cropBeside = (...others: CropRegion[]) =>
      personCrop(face, cellShots('5')[0]!, WIDE, others)
    expect(numbersOf(cropBeside())).toEqual([0.1855, 0.192, 0.3291, 0.52])
    expect(cropBeside({ ...face, x: 0.5 }).width).toBeCloseTo(0.2)
    expect(cropBeside({ ...face, x: 0.25 }).width).toBeCloseTo(0.1)
  })

  it('are not shown again in the other cells', () => {
    const regionBeside = (x: number) =>
      clearOtherCellsOfFaces(presetCellRegions('3', WIDE), [{ ...face, x }]).regions['3_2']!
    expect(regionBeside(0.45).x).toBe(0)
    expect(regionBeside(0.05).x).toBeCloseTo(0.373)
  })

  it('in a corner camera are cut from it, unless that loses part of them', () => {
    const start = defaultCellRegions('3', WIDE)
    const placed = (overlay: CropRegion) =>
      placeOverlayFaceCell(start, { faces: [face], overlay }, WIDE)
    expect(numbersOf(placed(box(0.2, 0.25, 0.4, 0.3)).regions['3_1']!)).toEqual([
      0.2, 0.25, 0.3, 0.3,
    ])
    expect(placed(box(0.28, 0.2, 0.15, 0.4))).toBe(start)
  })
})

it.each([
  ['11', 'facecam', 1, '11 1 3 | 4 5 12 2 9 10 6 7 13 14 16 8 15'],
  ['2', 'camera', 1, '2 9 10 | 1 3 4 5 11 12 6 7 13 14 16 8 15'],
  ['5', 'people', 2, '5 1 3 | 4 11 12 2 9 10 13 14 16 6 7 8 15'],
  ['10', 'content', 0, '10 2 9 | 1 3 4 5 11 12 6 7 13 14 16 8 15'],
  ['15', 'people', 4, '15 8 | 2 9 10 1 3 4 5 11 12 6 7 13 14 16'],
] as const)('ranks the layouts after %s for a %s scene', (anchor, kind, faces, expected) => {
  const { recommended, others } = splitRecommendedLayouts(rankLayoutsForScene(anchor, kind, faces))
  expect([...recommended, '|', ...others].join(' ')).toBe(expected)
})
