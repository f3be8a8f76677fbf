/*
 * Mounts the canvas stage in a real browser over a test host and drives it with pointer drags,
 * native drag events and key presses. What the user did is then read back from the host's
 * selection, the store's items, draft and revision, and the text the host keeps while someone
 * types. Drags are given in screen pixels, while the items hold project pixels, so each distance
 * is divided by `SCALE`: 10 on screen is 50 in the project. A test opens a stage first, then acts,
 * then compares the revision to tell a finished edit from a mere preview.
 */
import {
  type Composition,
  removeItems,
  type TextClip,
  type Transform,
  type VideoClip,
} from '@kavrix/editor-document'
import {
  captions,
  group,
  image,
  project,
  seconds,
  text,
  video,
} from '@kavrix/editor-document/testing'
import { useState } from 'react'
import { describe, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { deleteSelection, writeMediaDrag } from '../commands/index.ts'
import type { EditorHost } from '../host/index.ts'
import { createTestHost, OverHost, pointerOver, type TestHost } from '../testing/index.ts'
import { CanvasStage } from './canvas-stage.tsx'
import { useOutsideDeselect } from './use-outside-deselect.ts'

/** The display of 1920 by 1080 is shown at 384 by 216. */
const SCALE = 0.2

/**
 * The point is the centre of the box. At `SCALE`, `at(500, 300)` is centred on (100, 60) and
 * covers 60 to 140 across and 40 to 80 down, which is why many drags start at [100, 60].
 */
const at = (x: number, y: number, width = 400, height = 200) => ({
  transform: { x, y, width, height },
})

/**
 * Stands in for the editor around the stage: it holds the id of the text being edited and hands
 * its setter to the stage as `host.editText`, so a double-click can open the field.
 */
function Stage({ host, editor }: { host: EditorHost; editor: TestHost }) {
  const [editingText, editText] = useState<string>()
  useOutsideDeselect(host)
  return (
    <CanvasStage
      host={{ ...host, editText }}
      store={editor.store}
      scale={SCALE}
      canvasRef={null}
      label="Preview"
      processing={[]}
      editingText={editingText}
      onEditTextEnd={() => editText(undefined)}
    />
  )
}

/**
 * The overlay is looked up once, right after mounting, and all drags go to that element. It exists
 * only while the host has an editor and the stage is not read-only.
 */
function openStage(shown: Composition) {
  const editor = createTestHost(shown)
  const { container } = mount(
    <OverHost of={editor}>{(host) => <Stage host={host} editor={editor} />}</OverHost>,
  )
  const overlay = container.querySelector('[data-canvas-overlay]')!
  // The cast hides a missing item: after a deletion this gives undefined, and `boxOf` would throw
  // on it. Tests that delete look at `items()` instead.
  const item = <Item,>(id: string) => editor.items().find((item) => item.id === id) as Item
  return {
    ...editor,
    overlay,
    item,
    drag: pointerOver(overlay),
    boxOf: (id: string) => item<{ transform: Transform }>(id).transform,
    selection: () => editor.getHost().selection,
    // The store's revision serves as the count of applied edits. A draft leaves it alone, so 0
    // after a gesture means that nothing was committed.
    steps: () => editor.store.getSnapshot().revision,
  }
}

/**
 * One digit of precision accepts a difference below 0.05, enough to absorb the rounding of scaled
 * and turned coordinates.
 */
const near = (fields: Record<string, number>) =>
  Object.fromEntries(
    Object.entries(fields).map(([name, value]) => [name, expect.closeTo(value, 1)]),
  )

describe('gestures', () => {
  test('a click selects the topmost item without an edit, and bare page deselects', async () => {
    const stage = openStage(
      project({ low: [image('a', 0, 2)], high: [image('b', 0, 2, at(500, 300))] }),
    )
    // Three pixels of travel still count as a click, so the revision stays at 0.
    await stage.drag([100, 60], [103, 60])
    expect([stage.selection(), stage.steps()]).toEqual([{ kind: 'items', ids: ['b'] }, 0])
    // The stage is 216 pixels high, so y = 300 lies below it and the deselecting comes from
    // `useOutsideDeselect`, not from the overlay.
    await stage.drag([100, 300])
    expect(stage.selection()).toEqual({ kind: 'items', ids: [] })
  })

  test('a move snaps to the centre line and is one step', async () => {
    const stage = openStage(project({ row: [image('a', 0, 2, at(500, 300))] }))
    // The drag of (86, 10) is (430, 50) in the project and would end at x = 930. The centre line
    // at 960 is 30 away, 6 on screen, and pulls the box over; y = 350 has nothing near it and
    // stays.
    await stage.drag([100, 60], [186, 70])
    expect(stage.boxOf('a')).toMatchObject(near({ x: 960, y: 350 }))
    expect([stage.steps(), stage.store.getDraft()]).toEqual([1, undefined])
  })

  test.each(['pointermove', 'pointerup'])(
    'an item that is deleted just before a %s is let go without a complaint',
    async (type) => {
      const stage = openStage(project({ row: [image('a', 0, 2, at(500, 300))] }))
      const remove = () => stage.store.apply((shown) => removeItems(shown, ['a']))
      // A capturing listener on the window runs before handlers further down the tree, so the item
      // is gone by the time the gesture handles this very event.
      window.addEventListener(type, remove, { capture: true, once: true })
      await stage.drag([100, 60], [186, 70])
      // The one step is the removal itself; the interrupted drag adds neither an edit nor a
      // failure.
      expect([stage.items(), stage.failures, stage.steps()]).toEqual([[], [], 1])
    },
  )

  test('a marquee leaves locked rows out, and its items move together', async () => {
    const rows = project({
      one: [image('a', 0, 2, at(500, 300))],
      two: [group('b', 0, [image('child', 0, 2, at(1400, 300))])],
      three: [image('c', 0, 2, at(500, 800))],
    })
    // The marquee below spans 25 to 1850 by 25 to 1000 in project pixels and so surrounds `c` as
    // well. The lock alone keeps it out.
    rows.timeline.layers[2]!.locked = true
    const stage = openStage(rows)
    await stage.drag([5, 5], [370, 200])
    expect(stage.selection()).toEqual({ kind: 'items', ids: ['a', 'b'] })
    // The press lands on `a`, yet `b` moves too. Ten screen pixels add 50 to each: `a` goes from
    // 300 to 350 and the group from 0 to 50.
    await stage.drag([100, 60], [100, 70])
    expect(['a', 'b', 'c'].map((id) => Math.round(stage.boxOf(id).y))).toEqual([350, 50, 800])
  })

  test('a corner scales a turned item about its opposite corner', async () => {
    // Turned by a quarter, the box covers 900 to 1100 across and 200 to 600 down, so its lower
    // left corner is at (180, 120) on screen.
    const transform = { x: 1000, y: 400, width: 400, height: 200, rotation: Math.PI / 2 }
    const stage = openStage(project({ row: [image('a', 0, 2, { transform })] }))
    stage.selectItems('a')
    await stage.drag([180, 120], [140, 200])
    // The corner at (1100, 200) stays put. The dragged one goes from (900, 600) to (700, 1000),
    // which doubles the diagonal, and the new centre is halfway between them: (900, 600).
    expect(stage.boxOf('a')).toMatchObject(near({ x: 900, y: 600, width: 800, height: 400 }))
  })

  // 44 degrees is close enough to 45 to snap; 41 is not and stays as dragged.
  test.each([
    [44, 45],
    [41, 41],
  ])('a turn by %d degrees ends at %d', async (dragged, reached) => {
    const stage = openStage(project({ row: [image('a', 0, 2, at(1000, 500, 200, 200))] }))
    stage.selectItems('a')
    // The press at (232, 68) lies up and to the right of the centre (200, 100), at -45 degrees.
    // Adding the wanted turn gives the angle to end on: for 44 it is -1 degree, 150 pixels out.
    const angle = ((dragged - 45) * Math.PI) / 180
    await stage.drag([232, 68], [200 + 150 * Math.cos(angle), 100 + 150 * Math.sin(angle)])
    expect((stage.boxOf('a').rotation! * 180) / Math.PI).toBeCloseTo(reached, 0)
  })

  test('a layout cell moves alone', async () => {
    const layout = { cells: [at(1400, 300)] }
    const stage = openStage(project({ main: [image('a', 0, 2, { ...at(500, 800), layout })] }))
    // The cell's centre (1400, 300) is at (280, 60) on screen. The item's own transform has to
    // keep y = 800 while the cell's goes to 350.
    await stage.drag([280, 60], [280, 70])
    expect(stage.selection()).toEqual({ kind: 'items', ids: ['a'], cell: 0 })
    expect(stage.item<VideoClip>('a').layout?.cells[0]?.transform).toMatchObject(near({ y: 350 }))
    expect(stage.boxOf('a').y).toBe(800)
  })

  test('a side handle widens a text from its opposite edge', async () => {
    const stage = openStage(project({ row: [text('t', 0, 2, at(500, 300))] }))
    stage.selectItems('t')
    // The right edge is at 700, so 140 on screen. Pulling it out by 40 adds 200 to the width; the
    // left edge stays at 300, which puts the centre at 600.
    await stage.drag([140, 60], [180, 60])
    expect(stage.boxOf('t')).toMatchObject(near({ x: 600, width: 600 }))
  })

  test.each([
    ['image', { shape: 'circle' }, true],
    ['video', { shape: 'circle' }, false],
    ['image', undefined, false],
  ] as const)('a dragged %s over a picture with mask %j', (kind, mask, isAccepted) => {
    const { overlay } = openStage(project({ row: [image('a', 0, 2, { mask })] }))
    const dataTransfer = new DataTransfer()
    writeMediaDrag({ dataTransfer }, { from: 'library', kind, assetId: 'picture' })
    const over = { bubbles: true, cancelable: true, clientX: 100, clientY: 100, dataTransfer }
    // `dispatchEvent` returns false once a handler has called `preventDefault`, and that call is
    // how a dragover accepts the drop.
    expect(!overlay.dispatchEvent(new DragEvent('dragover', over))).toBe(isAccepted)
  })
})

describe('typing a text', () => {
  // Resolves only once the field has the focus, since keys sent earlier would not reach it.
  async function editTitle() {
    const stage = openStage(project({ row: [text('t', 0, 2)] }))
    await userEvent.dblClick(stage.overlay)
    await expect.element(page.getByRole('textbox')).toHaveFocus()
    return { ...stage, title: () => stage.item<TextClip>('t').text }
  }

  test('line breaks and blanks survive, and Escape keeps them as one step', async () => {
    const stage = await editTitle()
    // The first key replaces the old text. One of the two line breaks is taken back before the
    // "c", which leaves a single break there and another at the end.
    await userEvent.keyboard('x{Backspace}a b {Enter}{Enter}{Backspace}c{Enter}')
    expect(stage.steps()).toBe(0)
    await userEvent.keyboard('{Escape}')
    await expect.poll(() => stage.title().value).toBe('a b \nc\n')
    expect([stage.steps(), stage.store.getDraft(), stage.failures]).toEqual([1, undefined, []])
  })

  test('the bold key acts on the selected letters, on and off', async () => {
    const stage = await editTitle()
    const bold = () =>
      stage
        .title()
        .runs.flatMap(({ start, end, style }) => (style.fontWeight === 'bold' ? [start, end] : []))
    // With the caret after the "!", two steps to the left select the letters from 4 to 6, "o!".
    await userEvent.keyboard('{End}!{Shift>}{ArrowLeft}{ArrowLeft}{/Shift}{Control>}b{/Control}')
    expect([stage.title().value, bold()]).toEqual(['Hello!', [4, 6]])
    await userEvent.keyboard('{Control>}b{/Control}')
    expect(bold()).toEqual([])
  })

  test('undo and redo take back typing word by word, and the caret with it', async () => {
    const stage = await editTitle()
    const shown = page.getByRole('textbox')
    const press = async (keys: string, text: string) => {
      await userEvent.keyboard(keys)
      await expect.element(shown).toHaveTextContent(text)
    }
    // Typing and deleting are separate undo steps: the first undo brings back both deleted letters
    // at once, the second removes the whole last word.
    await press('Good morning{Backspace}{Backspace}', 'Good morni')
    await press('{Control>}z{/Control}', 'Good morning')
    await press('{Control>}z{/Control}', 'Good')
    await press('{Control>}z{/Control}', 'Hello')
    // The history is exhausted here, so a further undo changes nothing.
    await press('{Control>}z{/Control}', 'Hello')
    await press('{Control>}{Shift>}z{/Shift}{/Control}', 'Good')
    // " day" ends up behind "morning" only if redo also puts the caret back at the end of the
    // text.
    await press('{Control>}y{/Control} day', 'Good morning day')
    expect(stage.steps()).toBe(0)
  })

  test('what is typed is kept with its colours, and no longer once it is applied', async () => {
    const stage = await editTitle()
    const { style } = stage.title()
    await userEvent.keyboard('Bye')
    // The kept project already holds the typed words, although the store has not been given them
    // yet.
    const { layers } = stage.getTyped()!.timeline
    expect(layers[0]!.clips[0]).toMatchObject({ text: { value: 'Bye', style } })
    await userEvent.keyboard('{Escape}')
    await expect.poll(() => stage.title().value).toBe('Bye')
    expect(stage.getTyped()).toBeUndefined()
  })

  test('closing the window applies what is being typed', async () => {
    const stage = await editTitle()
    await userEvent.keyboard('Bye')
    window.dispatchEvent(new Event('pagehide'))
    // Read without waiting: a page that is closing leaves no time for later work, so the edit must
    // be applied within the event itself.
    expect(stage.title().value).toBe('Bye')
  })
})

describe('captions', () => {
  // Two words of one second each on a clip of two seconds. The uppercase style shows that the
  // field and the stored words keep their own case.
  function openCaptions() {
    const film = ['hello', 'there'].map((text, at) => ({
      text,
      startTicks: seconds(at),
      endTicks: seconds(at + 1),
    }))
    const style = { fontFamily: 'Arimo', fontSize: 90, textTransform: 'uppercase' } as const
    const rows = { main: [video('v', 0, 2, { captioned: {} })] }
    return openStage(project(rows, { captions: { ...captions({ film }), style } }))
  }

  test('a drag of three pixels or more moves their placement', async () => {
    const stage = openCaptions()
    // Two pixels stay under the threshold, so the press only selects the captions.
    await stage.drag([192, 173], [194, 173])
    expect([stage.selection(), stage.steps()]).toEqual([{ kind: 'caption', clipId: 'v' }, 0])
    await stage.drag([192, 173], [192, 119])
    // 54 screen pixels up are 270 of the 1080 project pixels, a quarter of the height: from 0.8 to
    // 0.55.
    expect(stage.getHost().project.captions?.placement.y).toBeCloseTo(0.55)
  })

  test.each(['pointermove', 'pointerup'])(
    'captions that are deleted just before a %s do not come back',
    async (type) => {
      const stage = openCaptions()
      // The press has already selected the captions, so deleting the selection removes them and
      // not the clip.
      const remove = () => deleteSelection(stage.getHost())
      window.addEventListener(type, remove, { capture: true, once: true })
      await stage.drag([192, 173], [192, 119])
      expect(stage.item<VideoClip>('v').captioned).toBeUndefined()
      expect([stage.failures, stage.steps()]).toEqual([[], 1])
    },
  )

  // Enter on an unchanged text stores no words at all, and Escape gives the typing up. A real
  // change stores the full list, the untouched "hello" included.
  test.each([
    ['{Enter}', undefined],
    ['{End}s{Escape}', undefined],
    ['{End}s{Enter}', ['hello', 'theres']],
  ])('the keys %s store %j', async (keys, stored) => {
    const stage = openCaptions()
    await page.getByRole('group', { name: 'hello there' }).dblClick()
    await expect.element(page.getByRole('textbox')).toHaveFocus()
    await userEvent.keyboard(keys)
    expect(stage.item<VideoClip>('v').captioned?.words?.map(({ text }) => text)).toEqual(stored)
    // Whatever the outcome, neither the draft that hid the captions nor the kept typing may
    // outlast the field.
    expect([stage.store.getDraft(), stage.getTyped()]).toEqual([undefined, undefined])
  })

  test('words that are being typed are kept meanwhile', async () => {
    const stage = openCaptions()
    await page.getByRole('group', { name: 'hello there' }).dblClick()
    await userEvent.keyboard('{End}s')
    expect(stage.getTyped()?.timeline.layers[0]!.clips[0]).toMatchObject({
      captioned: { words: [{ text: 'hello' }, { text: 'theres' }] },
    })
  })
})
