/*
 * Exercises the Lottie side panels in a real browser page and checks which of them a selection is
 * offered. The tests select a group that holds the badge clip, and the panel tests mount one panel
 * over that editor. They act through buttons and text boxes as a user would, then read the outcome
 * back from the host's project. The service calls and the icon file are supplied by the tests, so
 * the panels have their data without a server.
 */
import { findClip, type GroupChild, type LottieClip, setClipOpacity } from '@kavrix/editor-document'
import { group, project, seconds, text } from '@kavrix/editor-document/testing'
import type { OpenedMedia } from '@kavrix/engine'
import type { ComponentType } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import type { Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { editOf, type SidePanelProps } from '../../host/index.ts'
import { createTestHost, OverHost } from '../../testing/index.ts'
import { iconFileQuery } from './icons/icon-mark.tsx'
import { EditTextPanel, LottieIconSwap, PalettePanel } from './index.ts'
import { lottieEditTargets } from './lottie-edit-targets.ts'

const wordLayer = (nm: string, t: string) => ({ ty: 5, nm, t: { d: { k: [{ s: { t } }] } } })
const markLayer = (nm: string) => ({
  ty: 4,
  nm,
  shapes: [{ ty: 'fl', nm: 'Fill', c: { k: [1, 0, 0, 1] } }],
})

/**
 * Front and Back carry the same text, so the text panel links them into one field, while Name gets
 * its own. The last layer points at the asset icon_old, which makes that asset the icon that can
 * be swapped.
 */
const data = {
  assets: [{ id: 'icon_old', layers: [markLayer('Old')] }],
  layers: [
    wordLayer('Front', 'Hi'),
    wordLayer('Back', 'Hi'),
    wordLayer('Name', 'Sam'),
    { ty: 0, nm: 'icon_old', refId: 'icon_old' },
  ],
}

/**
 * The one override already present names a stroke inside the old icon. The text test expects it to
 * stay in first place, and the swap test expects it to be gone along with the old layer.
 */
const badge: LottieClip = {
  kind: 'lottie',
  id: 'badge',
  startTicks: 0,
  durationTicks: seconds(4),
  contentInTicks: 0,
  transform: { x: 0, y: 0, width: 100, height: 100 },
  wrap: 'clamp',
  lottie: { assetId: 'animation' },
  overrides: [{ kind: 'stroke', path: 'icon_old/Old/Line/c/k', paint: '#00ff00' }],
}

const button = (name: string) => page.getByRole('button', { name, exact: true })

/**
 * Handing over the animation as already opened lets lottieEditTargets read its layers at once. The
 * group is selected, not the clip, so the tests cover targets found through a group's members.
 */
function editorOver(members: GroupChild[]) {
  const editor = createTestHost(project({ top: [group('group', 0, members)] }), {
    media: [{ id: 'animation', kind: 'lottie', source: { type: 'url', url: '/badge.json' } }],
    opened: new Map([['animation', { kind: 'lottie', data } as OpenedMedia]]),
  })
  editor.selectItems('group')
  return editor
}

function show(Panel: ComponentType<SidePanelProps>, domain: object = {}) {
  const editor = editorOver([badge, text('label', 0, 4)])
  const { client } = mountScreen(
    <OverHost of={editor}>{(host) => <Panel host={host} onClose={() => {}} />}</OverHost>,
    domain as Domain,
  )
  // Looks the clip up in the current project on each call, so a check made after an edit sees the
  // edited clip.
  return { editor, client, clip: () => findClip(editor.getHost().project, 'badge') as LottieClip }
}

test('a group offers what some of its members have, and nothing that all have', () => {
  const offersOf = (...members: GroupChild[]) =>
    Object.keys(lottieEditTargets(editorOver(members).getHost()))
  expect(offersOf(badge, text('label', 0, 4))).toEqual(['palette', 'text', 'icon'])
  // Two members with the same animation both have every target, and then nothing is offered.
  expect(offersOf(badge, { ...badge, id: 'other' })).toEqual([])
})

test('equal texts are one field, and what is typed is kept when the selection goes', async () => {
  const { editor, clip } = show(EditTextPanel)
  await expect.element(page.getByText('(2 linked)')).toBeVisible()
  await expect.element(page.getByRole('textbox', { name: 'Text 2' })).toHaveValue('Sam')
  await page.getByRole('textbox', { name: 'Text 1' }).fill('Hey')
  // Typing alone writes nothing: the list still holds just the stroke override. Emptying the
  // selection is what commits the text, once for each linked layer.
  expect(clip().overrides).toHaveLength(1)
  editor.selectItems()
  await expect
    .poll(() => clip().overrides!.slice(1))
    .toEqual(['Front', 'Back'].map((path) => ({ kind: 'text', path, value: 'Hey' })))
})

test('a new icon takes the old colour, and a change made while it loads stays', async () => {
  const { editor, client, clip } = show(LottieIconSwap)
  // The panel has asked for the files already, and a late failure would void this one.
  await client.cancelQueries()
  // Puts the new icon's file in the query cache under the key the panel uses, so choosing it needs
  // no download.
  client.setQueryData(iconFileQuery('yt').queryKey, { assets: [{ layers: [markLayer('New')] }] })
  // Holds the import back until the test resolves it, which leaves room for the opacity edit to
  // land in the middle of the swap.
  const opening = Promise.withResolvers<void>()
  const { importMedia } = editor.editor
  editor.editor.importMedia = (reference) => opening.promise.then(() => importMedia(reference))
  await button('YouTube').click()
  await expect.element(button('Web')).toBeDisabled()
  editor.getHost().apply(editOf((before) => setClipOpacity(before, 'badge', 0.5)))
  opening.resolve()

  await expect.poll(() => clip().lottie.assetId).not.toBe('animation')
  // The path keeps the asset id icon_old but names the new layer, New. The opacity of 0.5 shows
  // that the swap was applied to the project as it stood after loading, not to a copy taken at the
  // click.
  expect(clip()).toMatchObject({
    opacity: 0.5,
    overrides: [{ kind: 'fill', path: 'icon_old/New/Fill/c/k', paint: { rgba: [1, 0, 0, 1] } }],
  })
})

test('a palette is applied to the group, and shuffled when chosen again', async () => {
  const colours = ['#110000', '#220000', '#330000', '#440000', '#550000', '#660000', '#770000']
  const colors = new Map(colours.map((colour, index) => [index + 1, colour]))
  // One group out of four has a preset, so the name Embers matches a single button.
  const getPalettes = async ({ group }: { group: string }) => ({
    elements: group === 'retro' ? [{ id: '5', palette: 'Embers', colors }] : [],
  })
  const { editor } = show(PalettePanel, { getPaletteContext: () => ({ getPalettes }) })
  const inForce = () => Object.values(lottieEditTargets(editor.getHost()).palette!.palette!.slots)
  await button('Embers').click()
  // An undefined project palette shows that the colours went to the selected group and not to the
  // whole project.
  expect([inForce(), editor.getHost().project.palette]).toEqual([colours, undefined])
  await button('Shuffle colors').click()
  // Seven distinct colours have 5040 orders, and the shuffle tries five times before it gives up,
  // so an unchanged order is practically ruled out. Sorting then shows that no colour was lost or
  // doubled.
  expect(inForce()).not.toEqual(colours)
  expect(inForce().sort()).toEqual(colours)
  await expect.element(button('Shuffle colors')).toHaveAttribute('aria-pressed', 'true')
})
