/*
 * Drives the captions panel, the advanced settings and the style toolbar in a browser page,
 * finding controls by role and accessible name. Each test builds a small project, mounts one
 * component over a test host with a stubbed captions context, clicks, and then reads the resulting
 * project from the host. Local storage and the generation store outlive a single test, so both are
 * reset before each one. Results that arrive through effects or promises are polled; those a click
 * has already applied are read directly.
 */
import type { Composition, MediaReference } from '@kavrix/editor-document'
import { captions, project, video } from '@kavrix/editor-document/testing'
import type { ComponentType } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'

import type { Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { captionedVideoClips, captionGenerationStore } from '../../captions/index.ts'
import type { SidePanelProps } from '../../host/index.ts'
import { createTestHost, OverHost } from '../../testing/index.ts'
import { CaptionStyleToolbar } from './caption-style-toolbar.tsx'
import { CaptionAdvancedSettings, CaptionsPanel } from './index.ts'

/**
 * The ids are numbers here, while the project and local storage hold them as strings, so the tests
 * expect '1' and '2'.
 */
const STYLES = [
  { id: 1, name: 'Plain', data: { baseStyle: { fontSize: 50, fill: '#ffffff' } } },
  { id: 2, name: 'Loud', data: { baseStyle: { fontSize: 90 }, loopAnimation: 'wave' } },
]

/**
 * Each content hash equals the media id, so the stubs below can look up transcripts by 'film' or
 * 'guest'.
 */
const media = ['film', 'guest'].map((id): MediaReference => ({
  id,
  kind: 'video',
  source: { type: 'media-storage', contentHash: id },
}))

const button = (name: string) => page.getByRole('button', { name, exact: true })
/**
 * The words travel inside a data URL, so a transcript can be fetched without a server.
 */
const fileOf = (words: object[]) => `data:application/json,${JSON.stringify({ words })}`

/**
 * Two captioned clips lie back to back, a from 0 and b from 4, so second 1 falls in a and second 5
 * in b. The given fields are spread last and replace the default caption settings.
 */
const captioned = (fields: object = {}) =>
  project(
    { main: [video('a', 0, 4, { captioned: {} }), video('b', 4, 4, { captioned: {} })] },
    { captions: { ...captions({ film: [] }), ...fields } },
  )

/**
 * Every component but CaptionsPanel gets the caption of clip a selected before it mounts, as the
 * advanced settings render nothing without a caption styling. CaptionsPanel is left to make its
 * own selection.
 */
function show(Panel: ComponentType<SidePanelProps>, opened: Composition, transcripts: object = {}) {
  const editor = createTestHost(opened, { media })
  if (Panel !== CaptionsPanel) editor.getHost().select({ kind: 'caption', clipId: 'a' })
  const getPublicCaptionStyles = async () => ({ elements: STYLES, currentPage: 0, totalPages: 1 })
  mountScreen(
    <OverHost of={editor}>{(host) => <Panel host={host} onClose={() => {}} />}</OverHost>,
    { getCaptionsContext: () => ({ getPublicCaptionStyles, ...transcripts }) } as unknown as Domain,
  )
  // These are functions because edits change the host's project: each call reads the project as it
  // stands then.
  const clips = () => captionedVideoClips(editor.getHost().project).map(({ clip }) => clip)
  return { editor, clips, settings: () => editor.getHost().project.captions! }
}

// Without this, the style remembered in local storage and the unchecked "Apply to all captions" of
// one test would carry over into the next.
beforeEach(() => {
  localStorage.clear()
  captionGenerationStore.setApplyToAll(true)
})

// Two sources run together. The film has no transcript yet and must be generated and awaited; the
// guest has one at once, but its words cannot be read. The film must still get its captions.
test('captions are ordered and awaited; a source that fails costs only itself', async () => {
  const word = { text: 'Hello', start: 0, end: 400 }
  const files = { film: [{ ...word, confidence: 1, speaker: 'A' }], guest: [{ ...word, odd: 1 }] }
  // Held open by the test, so the state during generation can be checked before the film's
  // transcript exists.
  const transcribed = Promise.withResolvers<void>()
  const ready = new Set(['guest'])
  const film = { assetId: 'guest' }
  // Picture and sound both point at the guest asset, which makes this clip a source apart from the
  // film.
  const guest = video('guest', 0, 4, { video: film, audio: film })
  const { editor, clips, settings } = show(
    CaptionsPanel,
    project({ main: [video('a', 0, 4)], top: [guest] }),
    {
      getSubtitlesForMedia: async (_project: string, hash: keyof typeof files) => ({
        transcript: ready.has(hash)
          ? { status: 'COMPLETED', url: fileOf(files[hash]), language: 'fr' }
          : null,
      }),
      generateSubtitlesFromMedia: async (_project: string, value: string) => ({
        status: 'PROCESSING',
        value,
      }),
      // The hash becomes ready only after the promise resolves, so the lookup that follows the
      // wait is the first to find the film's transcript.
      waitForMediaTranscript: (id: string) => transcribed.promise.then(() => ready.add(id)),
    },
  )
  await button('Generate captions').click()
  await expect.element(page.getByRole('progressbar')).toBeInTheDocument()
  expect(captionGenerationStore.get().generating).toContain('a')
  transcribed.resolve()

  await expect
    .poll(() => String(editor.failures[0]))
    .toMatch(/try again\. Error: Unreadable subtitles/)
  // The guest clip stays without captions, because its words failed before any edit was applied.
  expect(clips().map(({ id }) => id)).toEqual(['a'])
  // The locale comes from the transcript's own language, and the preset is the first style, as
  // none was chosen before.
  expect(settings()).toMatchObject({
    locale: 'fr',
    presetId: '1',
    transcripts: { film: [{ text: 'Hello' }] },
  })
  // The marks are taken off the failed source as well as the finished one.
  expect(captionGenerationStore.get().generating.size).toBe(0)
})

test('the selection follows the playhead; a style goes to all, or to that clip alone', async () => {
  const { editor, clips, settings } = show(CaptionsPanel, captioned())
  const selection = () => editor.getHost().selection
  await expect.poll(selection).toEqual({ kind: 'caption', clipId: 'a' })
  await page.getByRole('switch').click()
  await button('Loud').click()
  // A style picked after the switch was clicked must leave the captions visible.
  expect(settings()).toMatchObject({ presetId: '2', hidden: false })
  expect(localStorage.getItem('video-editor:last-caption-style-id')).toBe('2')

  await editor.editor.seek(5)
  await expect.poll(selection).toEqual({ kind: 'caption', clipId: 'b' })
  await page.getByRole('checkbox', { name: 'Apply to all captions' }).click()
  await button('Plain').click()
  // With "Apply to all captions" off, only b gets a preset of its own. Clip a has none and goes on
  // following the project's preset '2', which is why "Loud" is pressed again at second 1.
  expect(clips().map((clip) => clip.captioned?.presetId)).toEqual([undefined, '1'])
  await expect.element(button('Plain')).toHaveAttribute('aria-pressed', 'true')
  await editor.editor.seek(1)
  await expect.element(button('Loud')).toHaveAttribute('aria-pressed', 'true')
})

// Both clips count as one source, hence "1 of 1". Generate is disabled at first because that
// source is already captioned, then because nothing is checked, and is enabled once an uncaptioned
// source is checked.
test('unchecking a source takes its captions away, and checking it makes it wait again', async () => {
  const { clips } = show(CaptionsPanel, captioned())
  await expect.element(button('Generate captions')).toBeDisabled()
  await button('Selected (1 of 1 suitable)').click()
  await page.getByRole('checkbox', { name: 'Main video' }).click()
  expect(clips()).toEqual([])
  await expect.element(button('Generate captions')).toBeDisabled()
  await page.getByRole('checkbox', { name: 'All videos' }).click()
  await expect.element(button('Generate captions')).toBeEnabled()
})

test('a section goes back to its preset alone; an entry animation keeps the loop', async () => {
  const { settings } = show(CaptionAdvancedSettings, captioned({ presetId: '2' }))
  const reset = (name: string) =>
    page.getByRole('region', { name }).getByRole('button', { name: 'Reset section' }).click()
  await button('Italic').click()
  await page.getByRole('switch', { name: 'Shadow' }).click()
  await reset('Basic')
  // Font size 90 is the preset's own, and the shadow survives because it belongs to another
  // section.
  expect(settings().style).toMatchObject({ fontSize: 90, shadow: { blur: 4 } })
  expect(settings().style.fontStyle).toBeUndefined()

  // This brings back the preset's wave loop, which the animation chosen next has to leave in place
  // after the entry.
  await reset('Caption settings')
  await page.getByRole('combobox', { name: 'Line animation' }).click()
  await page.getByRole('option', { name: 'Pop' }).click()
  expect(settings().animations!.map(({ presetId }) => presetId)).toEqual(['pop', 'wave'])
})

// The stroke has width 0, so it is not drawn and takes no place. The shadow would be visible, but
// falls outside the first four.
test('the toolbar shows the first four colours that are drawn', async () => {
  const style = {
    fontFamily: 'Arimo',
    stroke: { color: '#000000', width: 0 },
    backgrounds: [{ around: 'block', look: { kind: 'box', fill: '#112233' } }],
    shadow: { color: '#000000', opacity: 1, angle: 0, distance: 1, blur: 0, strength: 1 },
  }
  const active = { fill: '#ffff00' }
  show(CaptionStyleToolbar, captioned({ style, activeWord: active, activeLine: active }))
  await expect.element(button('Background')).toHaveStyle({ backgroundColor: '#112233' })
  expect([...button('Stroke').elements(), ...button('Shadow').elements()]).toEqual([])
})
