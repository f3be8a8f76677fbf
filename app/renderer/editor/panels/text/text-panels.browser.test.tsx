/*
 * Drives the text panels in a real browser against a test host and checks the project that
 * results. Most tests mount one panel over a film from 0 to 9 seconds and a selected title from 1
 * to 5 seconds, then click and type as a user would. The hook tests place a recording directly or
 * leave a waiting hook in session storage. Selected letters and session storage live outside the
 * mounted panel, so a test that sets them must see them cleared again.
 */
import { textClipById } from '@kavrix/editor-document'
import { layoutOf, project, seconds, text, video } from '@kavrix/editor-document/testing'
import type { OpenedMedia } from '@kavrix/engine'
import { type ComponentType, useRef } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { textEditingSelection } from '../../canvas/text-editor/index.ts'
import type { SidePanelProps } from '../../host/index.ts'
import { createTestHost, OverHost, type TestHost } from '../../testing/index.ts'
import { useHookHandoff } from './hook-handoff/index.ts'
import { placeHookRecording } from './hook-handoff/place-hook-recording.ts'
import { AdvancedTextSettings, TextAnimationPicker, TextSidebar } from './index.ts'

const button = (name: string) => page.getByRole('button', { name, exact: true })
const toggle = (name: string) => page.getByRole('switch', { name, exact: true }).click()

/**
 * The title is selected before mounting, because the style and animation panels work on the
 * selected text. `title()` looks the clip up anew at each call, so it shows the project after the
 * latest edit. `catalog` stands in for the catalogue service and needs just the methods that the
 * panel calls.
 */
function show(Panel: ComponentType<SidePanelProps>, catalog: object = {}) {
  const editor = createTestHost(
    project({ main: [video('film', 0, 9)], top: [text('title', 1, 4)] }),
  )
  editor.selectItems('title')
  const onClose = vi.fn()
  mountScreen(
    <OverHost of={editor}>{(host) => <Panel host={host} onClose={onClose} />}</OverHost>,
    { getCatalogContext: () => catalog } as Domain,
  )
  return { editor, onClose, title: () => textClipById(editor.getHost().project, 'title') }
}

test('a style goes to the selected letters, then to all; the panel closes with the selection', async () => {
  const { editor, title, onClose } = show(AdvancedTextSettings)
  const weights = () => title().text.runs.map(({ end, style }) => [end, style.fontWeight])
  textEditingSelection.set({ clipId: 'title', start: 0, end: 2 })
  // The letter selection is shared by the whole module, so a failed test must not leave it to the
  // next one.
  onTestFinished(() => textEditingSelection.set(undefined))
  await button('Bold').click()
  // Runs are told apart by where they end: letters 0 to 2 are bold, and the rest up to 5 have no
  // weight of their own.
  expect(weights()).toEqual([
    [2, 'bold'],
    [5, undefined],
  ])
  // Bold counts as pressed only when the whole text shares it, so two differing runs leave it
  // unpressed.
  await expect.element(button('Bold')).toHaveAttribute('aria-pressed', 'false')
  textEditingSelection.set(undefined)
  await button('Bold').click()
  // With no letters selected the weight reaches the whole text, and the two equal runs become one.
  expect(weights()).toEqual([[5, 'bold']])

  editor.selectItems('film')
  await expect.poll(() => onClose).toHaveBeenCalled()
})

test('a typed size stays with its letters when they are let go before the field is left', async () => {
  const { title } = show(AdvancedTextSettings)
  await expect.element(button('Font')).toHaveTextContent('Arimo')
  textEditingSelection.set({ clipId: 'title', start: 0, end: 2 })
  await page.getByRole('textbox', { name: 'Font Size' }).fill('90')
  // The letters are let go after typing but before Enter commits the value. The 90 must still
  // reach the first two letters and leave the others without a size.
  textEditingSelection.set(undefined)
  await userEvent.keyboard('{Enter}')
  expect(title().text.runs.map(({ style }) => style.fontSize)).toEqual([90, undefined])
})

test('gradient, box and glow are switched on, tuned and switched off', async () => {
  const { title } = show(AdvancedTextSettings)
  const type = async (name: string, value: string) => {
    await page.getByRole('textbox', { name, exact: true }).fill(value)
    await userEvent.keyboard('{Enter}')
  }
  await toggle('Gradient')
  await button('Left to right').click()
  await toggle('Background')
  await type('Padding X', '20')
  await toggle('Glow')
  await type('Size', '50')
  // The fields show other units than the project stores: a padding of 20 becomes 0.5 on two of the
  // four sides, and a glow size of 50 becomes a radius of 0.5.
  expect(title().text.style).toMatchObject({
    fill: { angle: 90, stops: [{ color: '#ffffff' }, { color: '#ff2d95' }] },
    backgrounds: [{ look: { kind: 'box', padding: [0, 0.5, 0, 0.5] } }],
    glow: { radius: 0.5 },
  })
  // A size of 0 removes the glow altogether instead of storing a radius of 0.
  await type('Size', '0')
  await toggle('Gradient')
  expect([title().text.style.glow, title().text.style.fill]).toEqual([undefined, '#00000000'])
})

test('an animation is applied and played; chosen again it goes', async () => {
  const animators = [{ phase: 'in', duration: 0.8, properties: { opacity: 0 } }]
  const item = { itemId: '9', name: 'Fade', payload: { phase: 'in', animators }, variant: {} }
  const { editor, title } = show(TextAnimationPicker, { listAllItems: async () => [item] })
  // Playback is replaced by a spy, so the playhead stays where the picker puts it and can be
  // checked.
  const playFor = vi.fn()
  Object.assign(editor.editor, { playFor })
  await button('Fade').click()
  // The 0.8 second animation is played for about 1.1 seconds, from the title's start at 1, so a
  // little of the resting text is seen after it.
  await expect.poll(() => playFor.mock.calls).toEqual([[expect.closeTo(1.1)]])
  expect(editor.editor.getObservation().time).toBe(1)
  await expect.element(page.getByRole('textbox', { name: 'Duration (seconds)' })).toBeVisible()

  await button('Fade').click()
  await expect.element(button('None')).toHaveAttribute('aria-pressed', 'true')
  // Removing the animation plays nothing, so the count stays at 1.
  expect([title().animations, playFor.mock.calls.length]).toEqual([undefined, 1])
})

test('a title is added at the playhead although a list fails; an asset without a file says so', async () => {
  const { editor } = show(TextSidebar, {
    async listItems(_kind: string, { facets }: { facets?: unknown }) {
      // Only the collection rows send facets, so they fail while the list of all texts still
      // loads.
      if (facets) throw new Error('Out of reach')
      return { items: [{ itemId: '3', name: 'Empty', variant: {} }], nextCursor: null }
    },
  })
  await expect.element(button('Retry').first()).toBeVisible()
  await editor.editor.seek(1.234)
  await button('Title').click()
  const added = editor.items().at(-1)!
  // The playhead at 1.234 seconds is brought to a thirtieth of a second: 1.234 × 30 is about 37,
  // so the title starts at 37/30.
  expect(added).toMatchObject({ startTicks: seconds(37 / 30), text: { style: { fontSize: 200 } } })
  expect(editor.getHost().selection).toEqual({ kind: 'items', ids: [added.id] })

  const processing = vi.spyOn(editor.getHost().media, 'processing')
  await button('Empty').click()
  await expect
    .poll(() => editor.failures.map(String))
    .toEqual(['Error: Animated text 3 has no file'])
  await expect.element(button('Empty')).toBeEnabled()
  // The missing file is noticed inside the processing step, so that step runs once and the button
  // is freed afterwards.
  expect(processing).toHaveBeenCalledOnce()
})

test('a further page that fails leaves the texts before it, and is read on Retry', async () => {
  let isReachable = false
  const pageOf = (name: string, nextCursor: string | null) => ({
    items: [{ itemId: name, name, variant: {} }],
    nextCursor,
  })
  show(TextSidebar, {
    async listItems(_kind: string, { facets, cursor }: { facets?: unknown; cursor?: string }) {
      // The collections are empty but succeed, so the one Retry on screen belongs to the list of
      // all texts.
      if (facets) return { items: [], nextCursor: null }
      if (!cursor) return pageOf('First', 'more')
      if (!isReachable) throw new Error('Out of reach')
      return pageOf('Second', null)
    },
  })
  await expect.element(button('Retry')).toBeVisible()
  await expect.element(button('First')).toBeVisible()
  isReachable = true
  await button('Retry').click()
  await expect.element(button('Second')).toBeVisible()
  expect(button('Retry').elements()).toEqual([])
})

const headline = { value: 'Wait for it', style: 'box', y: 0.2 } as const
const rowsOf = (editor: TestHost) => Object.values(layoutOf(editor.getHost().project))

test('a hook recording goes first, moves everything by its length and is placed once', async () => {
  const source = { type: 'media-storage', contentHash: 'hook' } as const
  const opened = {
    assetId: 'take',
    video: { width: 90, height: 160 },
    mediaStartTicks: 0,
    mediaEndTicks: seconds(5),
  }
  const editor = createTestHost(
    project({ main: [video('film', 0, 9)], top: [text('title', 1, 4)] }),
    {
      media: [
        { id: 'film', kind: 'video', source: { type: 'url', url: '/film.mp4' } },
        { id: 'take', kind: 'video', source },
      ],
      opened: new Map([['take', opened as unknown as OpenedMedia]]),
    },
  )
  // The recording's 3.2 seconds count, not the 5 seconds of the opened media with the same content
  // hash.
  const recording = { contentHash: 'hook', url: '/hook.mp4', durationSecs: 3.2 }
  const place = () =>
    placeHookRecording(editor.getHost(), { recording, text: headline }, editor.getHost)
  await place()
  // The second call must change nothing: no second clip and no further shift.
  await place()
  expect(rowsOf(editor)).toEqual([
    'collection-hook-recording 0–3.2, film 3.2–12.2',
    'title 4.2–8.2',
    'collection-hook-text 0–3.2',
  ])
  // One undo takes back the recording, its text and the shift together, so they form a single
  // step.
  editor.store.undo()
  expect(rowsOf(editor)).toEqual(['film 0–9', 'title 1–5'])
})

test('a waiting hook is taken from the session when the editor opens', async () => {
  sessionStorage.setItem('editor-hook.handoff:test-project', JSON.stringify({ text: headline }))
  const { editor } = show(function Opened({ host }) {
    useHookHandoff(host, useRef(host))
    return null
  })
  // This hook has a text but no recording, so nothing sets its length and it lasts 5 seconds.
  await expect.poll(() => rowsOf(editor).at(-1)).toBe('collection-hook-text 0–5')
  // The entry is removed once taken, so opening the editor again does not place the hook twice.
  expect(sessionStorage.getItem('editor-hook.handoff:test-project')).toBeNull()
})
