/*
 * Mounts the clip panels in a browser page, works them as a user would and checks the edits that
 * reach the project of a test host. `mountPanel` selects clips and renders one panel, the small
 * helpers click and type, and the assertions read clips back through `clip` or the store. Imports
 * can be held open, to cover what happens while a table or a texture is still loading. The last
 * test needs no panel and calls `clampZoom` directly.
 */
import type { Composition, FramedClip } from '@kavrix/editor-document'
import { group, image, project, text, video } from '@kavrix/editor-document/testing'
import type { OpenedMedia } from '@kavrix/engine'
import type { ComponentType } from 'react'
import { describe, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import type { SidePanelProps } from '../../host/index.ts'
import { createTestHost, OverHost, type TestHost } from '../../testing/index.ts'
import { BackgroundPanel, EditorPanel, FiltersPanel, PositionPanel } from './index.ts'
import { clampZoom } from './placement/zoom-window.ts'

/**
 * The size matters to the transform tests: a scale is measured against 400 by 200, and a reset
 * brings a clip back to exactly that.
 */
const PICTURE: OpenedMedia = {
  kind: 'image',
  assetId: 'picture',
  key: 'picture',
  durationTicks: 0,
  width: 400,
  height: 200,
  frames: [],
}

/**
 * The selection is made before the panel renders, because a panel such as the filters one shows
 * nothing without a clip. Closing is only recorded as a request, so the panel stays mounted and a
 * test can assert on it.
 */
function mountPanel(Panel: ComponentType<SidePanelProps>, shown: Composition, ...ids: string[]) {
  const editor = createTestHost(shown, { opened: new Map([['picture', PICTURE]]) })
  editor.selectItems(...ids)
  const onClose = () => editor.requests.push('close')
  mountScreen(
    <OverHost of={editor}>{(host) => <Panel host={host} onClose={onClose} />}</OverHost>,
    {} as Domain,
  )
  // Looks the clip up anew at each call, so an assertion after an edit sees the present state. The
  // cast hides that an unknown id gives undefined.
  const clip = (id: string) => editor.items().find((item) => item.id === id) as FramedClip
  return { ...editor, clip }
}

const click = (name: string) => page.getByRole('button', { name, exact: true }).click()

async function enter(field: ReturnType<typeof page.getByLabelText>, value: number) {
  await field.fill(String(value))
  await userEvent.keyboard('{Enter}')
}

const field = (name: string) => page.getByRole('textbox', { name, exact: true })

/**
 * Ticking the box only opens a dialog; the change for all clips happens once that is confirmed.
 */
async function applyToAll() {
  await page.getByRole('checkbox').click()
  await click('Apply')
}

/** What is imported from now on loads until the returned function is called. */
function holdImports({ editor }: TestHost): () => void {
  // The real function is taken out before it is replaced, so that the held version can still call
  // it. All held imports wait for the same promise: one release lets them through, and later ones
  // pass without a wait.
  const { importMedia } = editor
  const loaded = Promise.withResolvers<void>()
  editor.importMedia = async (reference) => {
    await loaded.promise
    return importMedia(reference)
  }
  return loaded.resolve
}

describe('filters', () => {
  const neutral = { exposure: 0, temperature: 0, tint: 0, contrast: 0, saturation: 0 }
  const warm = { colorAdjustments: { ...neutral, temperature: 0.5, blackPoint: 0, whitePoint: 1 } }
  // Clips a and b show the same video, but only b is adjusted beforehand. The picture inside the
  // group is adjusted as well, yet belongs to another medium, so it shows where an adjustment has
  // to stop.
  const cuts = () =>
    project({
      main: [video('a', 0, 1), video('b', 1, 1, warm), video('c', 2, 1)],
      over: [group('g', 0, [image('inside', 0, 1, warm)]), text('title', 2, 1)],
    })

  async function pressOnExposure(key: string) {
    page.getByRole('slider', { name: 'Exposure' }).element().focus()
    await userEvent.keyboard(key)
  }

  test('an adjustment reaches the adjusted clips of the same video, and goes at zero', async () => {
    const editor = mountPanel(FiltersPanel, cuts(), 'a')
    await click('Adjust colour')
    await pressOnExposure('{ArrowRight}')
    const adjustments = () => ['a', 'b', 'c'].map((id) => editor.clip(id).colorAdjustments)
    // One key press is one step of 0.01. Clip b keeps its own temperature of 0.5, and c gets
    // nothing because it had no adjustments before.
    expect(adjustments()).toMatchObject([
      { exposure: 0.01, temperature: 0 },
      { exposure: 0.01, temperature: 0.5 },
      undefined,
    ])
    expect(editor.clip('g')).toMatchObject({ children: [warm] })
    await pressOnExposure('{ArrowLeft}')
    // Back at 0, clip a has no slider left that differs from neutral, so its adjustments go
    // altogether. Those of b stay because of the temperature.
    expect(adjustments()).toEqual([undefined, warm.colorAdjustments, undefined])
  })

  test('a table for all is imported once and reaches into groups', async () => {
    const editor = mountPanel(FiltersPanel, cuts(), 'a')
    await click('Sunset')
    await applyToAll()
    await expect.poll(() => editor.clip('c').lut).toEqual(editor.clip('a').lut)
    expect(editor.clip('g')).toMatchObject({ children: [{ lut: { intensity: 1 } }] })
    // The table is chosen twice on the way here, first for a and then for all, so the count guards
    // against a second entry for the same file.
    expect(editor.getHost().document.media).toHaveLength(4)
    // A title is not a framed clip, so the panel has nothing left to work on and asks to be
    // closed.
    editor.selectItems('title')
    await expect.poll(() => editor.requests).toEqual(['close'])
  })

  test('a table that is still loading reaches all clips, too', async () => {
    const editor = mountPanel(FiltersPanel, cuts(), 'a')
    const finishImports = holdImports(editor)
    await click('Sunset')
    // Confirmed while clip a still has no table: the panel has to take the choice from its loading
    // state, as the clip itself would still say none.
    await applyToAll()
    finishImports()
    await expect.poll(() => editor.clip('c').lut).toBeDefined()
  })

  test('one locked row refuses a table for all', async () => {
    const locked = cuts()
    locked.timeline.layers[1]!.locked = true
    const editor = mountPanel(FiltersPanel, locked, 'a')
    await click('Sunset')
    await applyToAll()
    // Two failures would be joined by a comma, so this text also proves that the first choice, for
    // a alone, went through.
    await expect.poll(() => String(editor.failures)).toBe('Error: Layer is locked')
    expect(editor.clip('c').lut).toBeUndefined()
  })
})

test('a background for all moves to the project and spares blurred ones', async () => {
  const blurred = { kind: 'blurredSelf', radius: 9 } as const
  const main = [
    image('a', 0, 1),
    image('b', 1, 1, { backdrop: { kind: 'paint', paint: '#111111' } }),
    image('c', 2, 1, { backdrop: blurred }),
  ]
  const editor = mountPanel(BackgroundPanel, project({ main }), 'a')
  // Five digits are not a colour yet, so nothing may be applied until the sixth is there.
  await field('HEX').fill('FF00A')
  expect(editor.clip('a').backdrop).toBeUndefined()
  await field('HEX').fill('FF00AA')
  const shared = () => editor.getHost().project.timeline.backdrop
  await page.getByRole('checkbox').click()
  // Leaving the dialog without confirming must neither tick the box nor touch the project.
  await page.getByRole('alertdialog').getByRole('button', { name: 'Close' }).click()
  await expect.element(page.getByRole('checkbox')).not.toBeChecked()
  expect(shared()).toBeUndefined()
  await applyToAll()
  await expect.poll(shared).toEqual({ kind: 'paint', paint: '#ff00aa' })
  // Clip b loses its own paint, which would otherwise cover the shared one, while the blurred
  // backdrop of c stays.
  expect(main.map(({ id }) => editor.clip(id).backdrop)).toEqual([undefined, undefined, blurred])
  await page.getByRole('tab', { name: 'Textures' }).click()
  await click('Ocean')
  await expect.element(page.getByRole('button', { name: 'Ocean', pressed: true })).toBeVisible()
  await click('Remove background')
  expect(shared()).toBeUndefined()
})

test('a background that is still loading is one for all, too', async () => {
  const editor = mountPanel(BackgroundPanel, project({ main: [image('a', 0, 1)] }), 'a')
  const finishImports = holdImports(editor)
  await page.getByRole('tab', { name: 'Textures' }).click()
  await click('Sunrise haze')
  await applyToAll()
  finishImports()
  await expect.poll(() => editor.getHost().project.timeline.backdrop).toBeDefined()
})

test('in the HEX field, undo and redo go through what was typed there, and nothing else', async () => {
  const editor = mountPanel(BackgroundPanel, project({ main: [image('a', 0, 1)] }), 'a')
  const undo = () => userEvent.keyboard('{Control>}z{/Control}')
  const before = editor.getHost().project
  // Puts an edit from outside the field into the history. It copies the project without changing
  // its content, so only object identity tells whether an undo went back past it.
  editor.store.apply((project) => ({ project: { ...project }, dropped: [] }))
  await field('HEX').click()
  await userEvent.keyboard('FF00AA')
  expect(editor.clip('a').backdrop).toEqual({ kind: 'paint', paint: '#ff00aa' })
  await userEvent.keyboard('{Backspace}')
  await undo()
  await expect.element(field('HEX')).toHaveValue('FF00AA')
  await undo()
  expect(editor.clip('a').backdrop).toBeUndefined()
  await userEvent.keyboard('{Control>}{Shift>}z{/Shift}{/Control}')
  expect(editor.clip('a').backdrop).toEqual({ kind: 'paint', paint: '#ff00aa' })
  await undo()
  // One undo more than there is typing left to take back; it must stop before the outside edit.
  await undo()
  expect(editor.getHost().project).not.toBe(before)
  // The seventh character is too much and must leave the colour of the first six as it is.
  await userEvent.keyboard('00FF001')
  expect(editor.clip('a').backdrop).toEqual({ kind: 'paint', paint: '#00ff00' })
  // The six are the outside edit, the first colour, its undo, redo and second undo, and the second
  // colour. The incomplete text after Backspace adds none.
  expect(editor.store.getSnapshot().revision).toBe(6)
})

const square = (id: string, x: number) =>
  image(id, 1, 2, { transform: { x, y: 540, width: 100, height: 100 } })

test('several items grow and turn about their common centre', async () => {
  const rows = project({ main: [], one: [square('a', 860)], two: [square('b', 1060)] })
  const editor = mountPanel(PositionPanel, rows, 'a', 'b')
  // The squares run from 1 to 3, so the playhead has to stand between those for them to be on the
  // canvas.
  await editor.editor.seek(1.5)
  await enter(field('Width'), 10)
  await enter(field('Width'), 600)
  await enter(field('Rotate'), 90)
  await enter(field('Rotate'), 90)
  const near = (value: number) => expect.closeTo(value)
  // Together the squares span 810 to 1110, which is 300 wide about 960. A width of 600 doubles
  // that and moves the centres to 760 and 1160; the quarter turn then puts them 200 above and
  // below 540.
  expect(editor.clip('a').transform).toMatchObject({ x: near(960), y: near(340), width: 200 })
  expect(editor.clip('b').transform).toMatchObject({ y: near(740), rotation: near(Math.PI / 2) })
  // Only the width of 600 and the first turn count as edits. A width of 10 is refused, and
  // entering the same angle again changes nothing.
  expect(editor.store.getSnapshot().revision).toBe(2)
})

test('a crop keeps the scale, linked axes their proportion, and a reset undoes both', async () => {
  const editor = mountPanel(EditorPanel, project({ main: [], over: [square('a', 100)] }), 'a')
  await enter(field('Crop left'), 20)
  expect(editor.clip('a').transform).toMatchObject({ width: 80, height: 100 })
  await enter(page.getByRole('group', { name: 'Scale' }).getByLabelText('X'), 50)
  // Cropped by 20 percent, the source is 320 wide, so a width of 80 is a scale of 25. Entering 50
  // doubles the width to 160, and the linked height follows from 100 to 200.
  expect(editor.clip('a').transform).toMatchObject({ width: 160, height: 200 })
  await click('Reset all transform values')
  expect(editor.clip('a')).toMatchObject({
    crop: { left: 0 },
    transform: { x: 960, y: 540, width: 400, height: 200 },
  })
})

test('what is selected of a split screen is placed and framed alone', async () => {
  const half = { x: 960, y: 810, width: 400, height: 200 }
  const split = image('a', 0, 1, { layout: { cells: [{ transform: half }] } })
  const editor = mountPanel(EditorPanel, project({ main: [split] }))
  editor.getHost().select({ kind: 'items', ids: ['a'], cell: 0 })
  const upper = editor.clip('a').transform
  await enter(field('X').first(), 40)
  await enter(field('Crop left'), 25)
  await enter(field('Rotation'), 90)
  await expect.element(field('Rotation')).toHaveValue('90')
  const [lower] = editor.clip('a').layout!.cells
  // The field counts from the middle of the canvas, so 40 becomes 960 + 40. Cropping a quarter
  // leaves 300 of the width of 400.
  expect(lower).toMatchObject({
    transform: { x: 1000, width: 300, rotation: expect.closeTo(Math.PI / 2) },
    crop: { left: 0.25 },
  })
  expect(editor.clip('a')).toMatchObject({ transform: upper })
  expect(editor.clip('a').crop).toBeUndefined()
})

test('a zoomed picture pans to its very edge and back to its middle', async () => {
  const zoomed = image('a', 0, 1, { zoom: { factor: 1.5 } })
  const editor = mountPanel(EditorPanel, project({ main: [zoomed] }), 'a')
  const pan = page.getByRole('group', { name: 'Pan' }).getByRole('slider', { name: 'X' })
  const press = async (key: string) => {
    pan.element().focus()
    await userEvent.keyboard(key)
    return editor.clip('a').zoom?.centerX
  }
  // At a factor of 1.5 the window is 2/3 of the picture wide, so its centre can go no further than
  // 1 - 1/3.
  expect(await press('{End}')).toBeCloseTo(2 / 3)
  expect(await press('{ArrowLeft>17/}')).toBeCloseTo(0.5)
})

test('the zoomed window may leave the crop, but not the picture', () => {
  const crop = { left: 0.1, right: 0.1, top: 0, bottom: 0 }
  expect(clampZoom(crop, { factor: 1, centerX: 9 }).centerX).toBeCloseTo(0.625)
  // A factor of 2 shows half of the picture, which keeps the centre between 0.25 and 0.75 on both
  // axes.
  expect(clampZoom(undefined, { factor: 2, centerX: 0, centerY: 1 })).toEqual({
    factor: 2,
    centerX: 0.25,
    centerY: 0.75,
  })
})
