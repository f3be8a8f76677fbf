/*
 * Drives a mounted timeline with pointer, keyboard, wheel and drag events, and reads the outcome
 * from the page, the project layout, the selection, the undo history and the player's time.
 * Timelines open at 100 pixels a second here, so an offset of 200 stands for 2 s. Gestures start
 * with `press`, move with `by` and end with `release` or `cancel`, which lets a test look at the
 * state in between. Where the page catches up later, the test polls.
 */
import { removeItems } from '@kavrix/editor-document'
import {
  audio,
  captions,
  crossFade,
  image,
  project,
  rowEffect,
  seconds,
  text,
  video,
} from '@kavrix/editor-document/testing'
import { createMediaOpener } from '@kavrix/engine'
import { flushSync } from 'react-dom'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { fixtures } from '../../testing/media-fixtures.ts'
import { fire, mountTimeline, press } from './testing/mount-timeline.tsx'

const pictures = () => [image('a', 0, 2), image('b', 2, 2), image('c', 4, 2)]
/**
 * Clips of 2 s from 0 to 1000 s make a row of 100,000 px, far wider than the view.
 */
const many = () =>
  project({
    main: Array.from({ length: 500 }, (_, index) => image(`main${index}`, index * 2, 2)),
    texts: [text('title', 1, 1)],
  })

test('a drag shows its result, applies it on release, and is one undo step', async () => {
  const timeline = await mountTimeline(project({ main: pictures() }))
  const before = timeline.layout()
  const hand = press(timeline.clip('a')).by(20).by(30)
  // During the drag the page already shows b at the start and the ghost of a behind it at 2 s,
  // while the project still has its old order.
  expect(timeline.clip('b').offsetLeft).toBe(0)
  expect(timeline.find('[data-ghost]').offsetLeft).toBe(200)
  expect(timeline.layout()).toEqual(before)
  hand.release()
  expect(timeline.layout()).toEqual({ main: 'b 0–2, a 2–4, c 4–6' })
  expect(timeline.getHost().selection).toEqual({ kind: 'items', ids: ['a'] })
  timeline.store.undo()
  // One undo brings back the old layout and leaves nothing more to undo, so the two movements were
  // stored as a single step.
  expect([timeline.layout(), timeline.store.getSnapshot().canUndo]).toEqual([before, false])
})

test('a tremble, a cancelled drag and a locked row change nothing', async () => {
  const locked = project({ main: pictures(), texts: [text('title', 1, 1)] })
  locked.timeline.layers[1]!.locked = true
  const timeline = await mountTimeline(locked)
  // One pixel is too little to count as a drag, so this press must not create an undo step.
  press(timeline.clip('a')).by(1).release()
  press(timeline.clip('a')).by(300).cancel()
  press(timeline.clip('title')).by(300).release()
  expect([timeline.store.getSnapshot().canUndo, timeline.count('[data-ghost]')]).toEqual([false, 0])
  expect(timeline.failures).toEqual([])
})

test('letting go of a clip that was deleted in the hand does nothing', async () => {
  const timeline = await mountTimeline(project({ main: pictures() }))
  // A function, because b has to be looked up again after a has been removed and the row drawn
  // anew.
  const endOfB = () => timeline.find('[data-clip-id="b"] [data-trim-edge="end"]')
  for (const [id, grip, right] of [
    ['a', () => timeline.clip('a'), 300],
    ['b', endOfB, -45],
  ] as const) {
    const hand = press(grip()).by(right)
    // The removal is rendered at once, so that the release meets a page on which the clip is
    // already gone.
    flushSync(() => timeline.getHost().apply((project) => removeItems(project, [id])))
    hand.release()
  }
  // Waits for a frame, so that work put off by the release would show up in the checks.
  await new Promise(requestAnimationFrame)
  expect(timeline.layout()).toEqual({ main: 'c 0–2' })
  // Revision 2 stands for the two removals; neither release may add another.
  expect([timeline.failures, timeline.store.getSnapshot().revision]).toEqual([[], 2])
})

test('a clip dragged above the rows opens a new one, snapped unless Alt is held', async () => {
  const timeline = await mountTimeline(project({ main: pictures() }))
  // From 4 s, 93 px to the left is 3.07 s, which is within 0.1 of a whole second and snaps to 3.
  const hand = press(timeline.clip('c')).by(-93, -40)
  expect(timeline.count('[data-index="0"]')).toBe(1)
  hand.release()
  expect(Object.values(timeline.layout())).toEqual(['a 0–2, b 2–4', 'c 3–5'])
  // With Alt held, 3.07 s is not pulled to 3 but still goes to the nearest frame: 92 / 30 = 3.067.
  press(timeline.clip('c'), { altKey: true }).by(7).release()
  expect(Object.values(timeline.layout())[1]).toBe('c 3.067–5.067')
})

test('only clips near the view are mounted, and a drag outlasts a scroll and counts it', async () => {
  const timeline = await mountTimeline(many())
  expect(timeline.count('[data-clip-id]')).toBeLessThan(12)
  const hand = press(timeline.clip('title')).by(100)
  // Scrolling moves the content under a pointer that stays still: 50,000 px add 500 s to the 1 s
  // already dragged, so the title goes from 1 to 502.
  timeline.scroller.scrollLeft = 50_000
  await expect.poll(() => timeline.clip('main251')).not.toBeNull()
  // The clips at the start have been unmounted, yet the drag that began there goes on.
  expect(timeline.clip('main0')).toBeNull()
  hand.release()
  expect(timeline.layout().texts).toBe('title 502–503')
})

test('a new item on a row beyond the edge comes into view, and an edit of others moves nothing', async () => {
  const titles = Array.from({ length: 12 }, (_, index) => [`t${index}`, [text(`t${index}`, 1, 1)]])
  const rows = { main: pictures(), ...Object.fromEntries(titles) }
  const timeline = await mountTimeline(project(rows))
  const area = timeline.find('#timeline-tracks-vertical-scroll-container')
  const bottomOf = (element: Element) => Math.round(element.getBoundingClientRect().bottom)
  const change = (next: ReturnType<typeof project>) =>
    flushSync(() => timeline.getHost().apply(() => ({ project: next, dropped: [] })))
  // The row of t0 exists already and its title only moves, so the view must stay at the top.
  change(project({ ...rows, t0: [text('t0', 3, 1)] }))
  expect(area.scrollTop).toBe(0)
  change(project({ ...rows, music: [audio('song', 0, 3)] }))
  // The new row has to start out below the visible area, or the poll that follows would prove
  // nothing.
  expect(bottomOf(timeline.clip('song'))).toBeGreaterThan(bottomOf(area))
  await expect.poll(() => bottomOf(timeline.clip('song')) <= bottomOf(area)).toBe(true)
})

test('the marquee selects clips that were never mounted; a plain click clears the selection', async () => {
  const timeline = await mountTimeline(many())
  const row = timeline.find('[data-layer-id="texts"]')
  const hand = press(row, { x: 450 })
  timeline.scroller.scrollLeft = 10_000
  // The pointer went down at 450 px and ends at 10,450 after the scroll, so the marquee covers 4.5
  // to 104.5 s. That touches main2, which ends at 6, up to main52, which starts at 104: 51 clips.
  hand.by(0, 40).release()
  const ids = Array.from({ length: 51 }, (_, index) => `main${index + 2}`)
  expect(timeline.getHost().selection).toEqual({ kind: 'items', ids })
  // Two pixels of movement still count as a click.
  press(row, { x: 10_300 }).by(2).release()
  expect(timeline.getHost().selection).toEqual({ kind: 'items', ids: [] })
})

test('clips are reached with Tab and picked with Enter, several with Shift', async () => {
  const timeline = await mountTimeline(project({ main: pictures() }))
  await userEvent.tab()
  // Tabs until b has the focus, so the test does not depend on how many other controls come first.
  while (document.activeElement !== timeline.clip('b')) await userEvent.tab()
  await userEvent.keyboard('{Enter}')
  expect(timeline.getHost().selection).toEqual({ kind: 'items', ids: ['b'] })
  while (document.activeElement !== timeline.clip('c')) await userEvent.tab()
  await userEvent.keyboard('{Shift>}{Enter}{/Shift}')
  expect(timeline.getHost().selection).toEqual({ kind: 'items', ids: ['b', 'c'] })
  // Picking with the keyboard must leave the focus on the clip; c starts at 4 s, which gives the
  // button its name.
  await expect.element(page.getByRole('button', { name: 'Picture at 00:04:00' })).toHaveFocus()
})

test('Enter picks a text, and once more opens it', async () => {
  const timeline = await mountTimeline(project({ main: [], texts: [text('title', 0, 1)] }))
  timeline.clip('title').focus()
  await userEvent.keyboard('{Enter}')
  // The first Enter may only select, so no request to edit has been made yet.
  expect([timeline.getHost().selection, timeline.requests]).toEqual([
    { kind: 'items', ids: ['title'] },
    [],
  ])
  await userEvent.keyboard('{Enter}')
  expect(timeline.requests).toEqual(['edit text title'])
})

test('selected clips move together and stop at the start', async () => {
  const timeline = await mountTimeline(
    project({ main: pictures(), texts: [text('x', 1, 1), text('y', 3, 1)] }),
  )
  for (const id of ['a', 'b']) press(timeline.clip(id), { shiftKey: true }).release()
  // Moving the pair by 1 s leaves it in front of c, so the order stays the same and no undo step
  // appears.
  press(timeline.clip('b')).by(100).release()
  expect(timeline.store.getSnapshot().canUndo).toBe(false)
  for (const id of ['x', 'y']) press(timeline.clip(id), { shiftKey: true }).release()
  // The pointer asks for 2.5 s, but x starts at 1 s. Both texts therefore move by 1 s only and
  // keep their distance.
  press(timeline.clip('y')).by(-250).release()
  expect(timeline.layout()).toEqual({ main: 'a 0–2, b 2–4, c 4–6', texts: 'x 0–1, y 2–3' })
})

test('a trim snaps to an edge, shows the guide, and ripples the main row on release', async () => {
  const timeline = await mountTimeline(project({ main: pictures(), texts: [text('x', 1.5, 1)] }))
  // The end of a would come to 1.55 s; the text that starts at 1.5 is within reach and draws it
  // there, which puts the guide at 150 px.
  const hand = press(timeline.find('[data-clip-id="a"] [data-trim-edge="end"]')).by(-45)
  expect(timeline.find('[data-snap-guideline]').offsetLeft).toBe(150)
  hand.release()
  // The clips behind a keep their length and move up by the half second that was cut.
  expect(timeline.layout().main).toBe('a 0–1.5, b 1.5–3.5, c 3.5–5.5')
})

test('a row effect dropped on a clip joins it, and the menu takes it off again', async () => {
  const timeline = await mountTimeline(
    project({ main: pictures(), effects: [rowEffect('blur', 0, 1)] }),
  )
  const hand = press(timeline.clip('blur')).by(250, 40)
  // While the effect hovers over b, the clip itself announces what a release would do.
  expect(timeline.clip('b').textContent).toBe('Add to clip')
  hand.release()
  // The effect was the only item on its row, and the row disappears with it.
  expect(timeline.layout()).not.toHaveProperty('effects')
  await page.getByRole('button', { name: 'This clip has effects' }).click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Remove effects' }).click()
  await expect.poll(() => timeline.count('[data-effects-badge]')).toBe(0)
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument()
})

test('a transition is resized on both sides, within its limit, for all of its preset', async () => {
  // Two of the three transitions share a preset, so the one between them shows whether the length
  // reaches only its own kind.
  const fade = (presetId: string) => ({ transitionOut: { ...crossFade(0.25), presetId } })
  const main = [fade('fade'), fade('wipe'), fade('fade'), {}].map((fields, index) =>
    image(`clip${index}`, index * 6, 6, fields),
  )
  const presets = {
    dropEffect: vi.fn(),
    dropTransition: vi.fn(),
    isTransitionApplyToAll: () => true,
  }
  const timeline = await mountTimeline(project({ main }), { presets })
  press(timeline.find('[data-transition-boundary] button')).release()
  // The handle is pulled by 10 s, four times the 2.5 s allowed for a half.
  press(timeline.find('[data-transition-handle="out"]')).by(1000).release()
  // The first and third transitions get the new length; the wipe keeps its 0.25 s.
  expect(timeline.items().slice(0, 3)).toMatchObject(
    [2.5, 0.25, 2.5].map((half) => ({ transitionOut: crossFade(half) })),
  )
  // The draft used for the preview must be gone once the handle is released.
  expect(timeline.store.getDraft()).toBeUndefined()

  const dataTransfer = new DataTransfer()
  dataTransfer.setData('application/x-kavrix-transition-preset', '{}')
  // The drag is announced on the body before the drop zone is looked up.
  fire(document.body, new DragEvent('dragenter', { bubbles: true, dataTransfer }))
  fire(
    timeline.find('[data-transition-drop-zone]'),
    new DragEvent('drop', { bubbles: true, dataTransfer }),
  )
  expect(presets.dropTransition).toHaveBeenCalledWith(expect.anything(), '{}', 'clip0')
})

test('at a cut, the trim handles and the effects badge stay within reach', async () => {
  const main = [
    image('a', 0, 2),
    image('b', 2, 2, { transitionOut: crossFade(0.5) }),
    image('c', 4, 2, {
      effects: [{ effect: rowEffect('glow', 0, 1).effect, fromTicks: 0, toTicks: seconds(1) }],
    }),
  ]
  const timeline = await mountTimeline(project({ main, texts: [text('title', 1, 1)] }))
  // Asks the browser which element a pointer would hit at the centre of this one, so a handle
  // covered by something else fails even though it is in the page.
  const isOnTop = (selector: string) => {
    const element = timeline.find(selector)
    const { left, top, width, height } = element.getBoundingClientRect()
    return element.contains(document.elementFromPoint(left + width / 2, top + height / 2))
  }
  expect(isOnTop('[data-clip-id="a"] [data-trim-edge="end"]')).toBe(true)
  expect(isOnTop('[data-effects-badge]')).toBe(true)
  press(timeline.clip('b')).release()
  // The cut after b carries a transition, whose controls must not cover the trim handle of the
  // selected clip.
  await expect.poll(() => isOnTop('[data-clip-id="b"] [data-trim-edge="end"]')).toBe(true)
  const cuts = () => timeline.count('[data-transition-boundary]')
  const before = cuts()
  const hand = press(timeline.clip('title')).by(50)
  // Dragging a text leaves the main row alone, so the cuts stay; dragging a main clip, as below,
  // hides them all.
  expect(cuts()).toBe(before)
  hand.cancel()
  press(timeline.clip('b')).by(-250)
  expect(cuts()).toBe(0)
})

test('the view follows a seek, and zooming keeps the playhead where it is', async () => {
  const timeline = await mountTimeline(many())
  // The pointer ends at 395 px, or 3.95 s, and the clip edge at 4 s is within 10 px.
  press(timeline.find('[data-ruler]'), { x: 120 }).by(275).cancel()
  expect(timeline.editor.getObservation().time).toBe(4)
  await timeline.editor.seek(900)
  // The playhead was 400 px from the left of the view, and after the seek to 90,000 px it is there
  // again.
  await expect.poll(() => timeline.scroller.scrollLeft).toBe(89_600)
  await new Promise(requestAnimationFrame)
  fire(timeline.scroller, new WheelEvent('wheel', { bubbles: true, ctrlKey: true, deltaY: 100 }))
  // A wheel movement of 100 divides the scale by 1.4. The playhead's new position minus 400 is the
  // scroll offset that keeps it still on screen.
  await expect.poll(() => timeline.scroller.scrollLeft).toBe(Math.round(90_000 / 1.4) - 400)
  expect(timeline.clip('main450')).not.toBeNull()
})

test('a click on the ruler leaves the playhead on the frame that was pressed', async () => {
  const { editor, find } = await mountTimeline(project({ main: [video('talk', 0, 3.5)] }))
  const ruler = find('[data-ruler]')
  // At 100 pixels a second, the next frame is the nearest one from here on.
  const pressed = press(ruler, { x: 201.9 })
  const { time } = editor.getObservation()
  // The spy is set after the press, so the seek it records comes from the release. That seek must
  // repeat the pressed time and not work out another one.
  const seeks = vi.spyOn(editor, 'seek')
  pressed.release()
  await expect.poll(() => seeks.mock.lastCall).toEqual([time])
})

test('behind the end of the video, clicks and drags put the playhead on its last frame', async () => {
  const words = [{ text: 'Hi', startTicks: 0, endTicks: seconds(1), phrase: 0 }]
  const talk = video('talk', 0, 3.5, { captioned: {} })
  const timeline = await mountTimeline(
    project({ main: [talk] }, { captions: captions({ film: words }) }),
  )
  const { editor, find, failures } = timeline
  // At 30 frames a second the last frame starts one frame before the end, at about 3.467 s.
  const lastFrame = 3.5 - 1 / 30
  const gestures = {
    ruler: () => press(find('[data-ruler]'), { x: 600 }).release(),
    playhead: () => press(find('[data-playhead] > div')).by(2000).release(),
    captions: () => press(find('[data-captions-lane]'), { x: 600 }).release(),
  }
  for (const [place, gesture] of Object.entries(gestures)) {
    // Going back to 1 s first means that each gesture has to move the playhead itself.
    await editor.seek(1)
    gesture()
    await expect.poll(() => editor.getObservation().time, { message: place }).toBeCloseTo(lastFrame)
  }
  expect(failures).toEqual([])
})

test('the minimap centres the view on a press and scrolls with its box', async () => {
  const timeline = await mountTimeline(many())
  const box = timeline.find('[data-minimap-box]')
  // Waits until the box has its width before pressing on the minimap.
  await expect.poll(() => box.offsetWidth).toBe(36)
  press(box.parentElement!).release()
  // The middle of the timeline is at 50,000 px, and half the width of the view is taken off.
  expect(timeline.scroller.scrollLeft).toBe(49_608)
  press(box).by(2000).release()
  // A drag far past the right end stops with the view at the end of the content, 1000 s or 16:40.
  expect(timeline.find('[data-testid="timeline-minimap"]').textContent).toContain('16:32 - 16:40')
})

test('a song gets its waveform, and an empty timeline takes it only on the audio zone', async () => {
  const url = await fixtures.soundFixture()
  const song = { id: 'song', kind: 'audio', source: { type: 'url', url } } as const
  const { openProjectMedia } = createMediaOpener({ loadLottieAsset: vi.fn() })
  const { media: opened } = await openProjectMedia([song], () => ({ url, version: url }))
  const timeline = await mountTimeline(project({ main: [] }), { opened })
  const processing = vi.spyOn(timeline.getHost().media, 'processing')
  const dataTransfer = new DataTransfer()
  dataTransfer.setData(
    'application/x-kavrix-media',
    JSON.stringify({ from: 'library', assetId: 'song', kind: 'audio' }),
  )
  dataTransfer.setData('application/x-kavrix-media-kind-audio', '')
  // `dispatchEvent` returns false when a handler has cancelled the event, which is how a drop
  // target shows that it accepts the drop.
  const isTakenBy = (label: string) =>
    !page
      .getByText(label)
      .element()
      .dispatchEvent(new DragEvent('drop', { bubbles: true, cancelable: true, dataTransfer }))
  // The general area refuses the song and only the audio zone accepts it, so just one drop takes
  // effect.
  expect([isTakenBy('Drag and drop media files here'), isTakenBy('Add an audio to start')]).toEqual(
    [false, true],
  )
  // For no clip: only then does the whole canvas show that something is on its way.
  expect(processing.mock.calls).toEqual([[expect.any(Function)]])
  await expect.poll(() => timeline.count('[data-waveform]')).toBe(1)
  const canvas = timeline.find('[data-waveform]') as HTMLCanvasElement
  // Reads a single line of pixels near the top of the canvas; a value above 0 means that the
  // waveform has drawn there.
  const aboveMiddle = canvas.getContext('2d')!.getImageData(0, 5, canvas.width, 1)
  expect(aboveMiddle.data.some((value) => value > 0)).toBe(true)
})

test('a row is muted from its header', async () => {
  const timeline = await mountTimeline(
    project({ main: [video('a', 0, 2)], music: [audio('song', 0, 2)] }),
  )
  // Each row has its own button; the last one belongs to the music row, and the main row must stay
  // as it was.
  await page.getByRole('button', { name: 'Mute layer' }).last().click()
  await expect.element(page.getByRole('button', { name: 'Unmute layer' })).toBeVisible()
  expect(timeline.getHost().project.timeline.layers.map(({ muted }) => muted)).toEqual([
    undefined,
    true,
  ])
})
