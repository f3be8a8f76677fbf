/*
 * Tests the effect and transition panels in a browser against the local catalogue, from stored
 * record to edited project. The first tests convert and group presets without a screen. The others
 * mount a panel on a test host, press tiles and sliders as a user would, and read the outcome from
 * the host's items. Edits may land after the click returns, which is why many expectations poll.
 */
import { type Composition, ticksToSeconds, type VisualClip } from '@kavrix/editor-document'
import {
  crossFade,
  layoutOf,
  project,
  rowEffect,
  seconds,
  video,
} from '@kavrix/editor-document/testing'
import { EFFECT_PRESETS, TRANSITIONS } from '@kavrix/engine/presets'
import type { CatalogItem } from '@kavrix/service-records'
import type { ComponentType } from 'react'
import { describe, expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import catalogue from '../../../../../packages/local-service/content/catalogue.json' with { type: 'json' }
import type { Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import type { SidePanelProps } from '../../host/index.ts'
import { createTestHost, OverHost } from '../../testing/index.ts'
import { effectFromPreset, EffectsPanel } from '../effects/index.ts'
import { timelinePresets } from '../timeline-presets.ts'
import { setTransitionApplyToAll } from '../transitions/apply-to-all.ts'
import { transitionFromPreset, TransitionsPanel } from '../transitions/index.ts'
import { effectPresetItemOf, transitionPresetItemOf } from './index.ts'
import { groupPresetsByCategory } from './preset-groups.ts'

/**
 * The JSON keeps a variant as a bare file name and has no creation date; itemsOf fills in both.
 */
type StoredItem = Omit<CatalogItem, 'variant' | 'createdAt'> & { variant?: { file: string } }

/**
 * An item without a variant gets an undefined fileUrl, and so ends up without an overlay.
 */
const itemsOf = (kind: 'effect' | 'transition'): CatalogItem[] =>
  (catalogue[kind] as StoredItem[]).map(({ variant, ...item }) => ({
    ...item,
    createdAt: '',
    variant: { ...variant, fileUrl: variant && `/${variant.file}` },
  }))

/**
 * Mounts a panel over a test host and returns that host, so that a test can seek, select and read
 * items.
 */
function mountPanel(Panel: ComponentType<SidePanelProps>, shown: Composition) {
  const editor = createTestHost(shown)
  // Choosing a preset may start a preview; the stub keeps the playhead where the test put it.
  Object.assign(editor.editor, { playFor: async () => {} })
  // The catalogue context is the sole part of the domain given here, so a panel that calls another
  // part fails.
  const listAllItems = async (kind: 'effect' | 'transition') => itemsOf(kind)
  mountScreen(
    <OverHost of={editor}>{(host) => <Panel host={host} onClose={() => {}} />}</OverHost>,
    { getCatalogContext: () => ({ listAllItems }) } as unknown as Domain,
  )
  return editor
}

/**
 * An exact name, since one preset's name may be contained in another's.
 */
const click = (name: string) => page.getByRole('button', { name, exact: true }).click()

test('the local catalogue offers every shader, and each converts without a finding', () => {
  const effects = itemsOf('effect').map((item) =>
    effectFromPreset(effectPresetItemOf(item), 'owner', 'overlay'),
  )
  // A roomy cut on the main row, so that neither place nor clip length gives a conversion cause to
  // report something.
  const cut = { isOnMainRow: true, shorterClipSeconds: 5 }
  const transitions = itemsOf('transition').map((item) => {
    const preset = transitionPresetItemOf(item)
    // The asset id is made up: the conversion is tested here, not the loading of the file.
    const overlay = preset.overlayUrl
      ? ({ kind: 'lottie', assetId: 'overlay' } as const)
      : undefined
    return transitionFromPreset(project({}), preset, cut, overlay)
  })
  expect([...effects, ...transitions].flatMap(({ findings }) => findings)).toEqual([])
  // 'none' is added by hand because EFFECT_PRESETS lists it while no catalogue effect has to
  // supply it. Comparing sets makes the test fail both for a shader without an item and for an
  // item with an unlisted shader.
  expect(new Set(['none', ...effects.map(({ effect }) => effect.shader.type)])).toEqual(
    new Set(EFFECT_PRESETS.map(({ id }) => id)),
  )
  expect(new Set(transitions.map(({ transition }) => transition.shader?.type ?? 'none'))).toEqual(
    new Set(TRANSITIONS.map(({ id }) => id)),
  )
})

test('a preset stands once in each of its groups, and those without any come last', () => {
  // The preset without categories comes first on purpose, to show that its group still moves to
  // the end. The second repeats 'blur' with a space and adds an empty name, yet counts once.
  const presets = [null, [' blur', 'blur', ''], ['zoom', 'blur']].map((categories) => ({
    categories,
  }))
  const groups = groupPresetsByCategory(presets)
  // The last entry begins with a space because its key is empty.
  expect(groups.map(({ key, presets }) => `${key} ${presets.length}`)).toEqual([
    'blur 2',
    'zoom 1',
    ' 1',
  ])
})

describe('effects', () => {
  // Ten seconds at double speed, so the clip holds twenty seconds of content.
  const main = [video('a', 0, 10, { speed: 2 })]

  test('a new one takes the next free span, is tuned, replaced and removed', async () => {
    // At second 4 the playhead is inside x, and the next gap runs from 5 to 6, which is the span
    // the new effect should get.
    const rows = project({ main, effects: [rowEffect('x', 3, 2), rowEffect('y', 6, 4)] })
    const editor = mountPanel(EffectsPanel, rows)
    await editor.editor.seek(4)
    await click('Soft glow')
    const layout = () => layoutOf(editor.getHost().project).effects
    // The new effect's id is not known beforehand, hence the pattern.
    await expect.poll(layout).toMatch(/^x 3–5, \S+ 5–6, y 6–10$/)
    const slider = page.getByRole('slider', { name: 'Intensity' })
    await expect.element(slider).toBeInTheDocument()
    slider.element().focus()
    // End takes the slider to its maximum, which is 3 for this intensity.
    await userEvent.keyboard('{End}')
    expect(editor.items()[2]).toMatchObject({ effect: { shader: { type: 'glow', intensity: 3 } } })
    await click('Light leak')
    // Still the third item: the second preset replaces the first instead of joining it.
    await expect
      .poll(() => editor.items()[2])
      .toMatchObject({ effect: { overlay: { blend: 'screen' } } })
    await click('Remove effect')
    expect(layout()).toBe('x 3–5, y 6–10')

    // Second 7 is inside y, which lasts to the end of the clip, so no gap follows.
    await editor.editor.seek(7)
    await click('Soft glow')
    await expect.element(page.getByText(/^No room for an effect here/)).toBeVisible()
  })

  test('the settings of a preset at the lower edge come into view with it', async () => {
    const effects = [rowEffect('x', 0, 2)]
    const editor = mountPanel(EffectsPanel, project({ main, effects }))
    editor.selectItems('x')
    const tile = page.getByRole('button', { name: 'Fisheye', exact: true })
    await expect.element(tile).toBeVisible()
    // With the tile at the lower edge, the settings under its row start out of sight and have to
    // be scrolled to.
    tile.element().scrollIntoView({ block: 'end' })
    await tile.click()
    const settings = page.getByRole('group', { name: 'Fisheye' })
    // A ratio of 1 asks for the whole group to be visible, not just its top.
    await expect.element(settings).toBeInViewport({ ratio: 1 })
  })

  test('a dropped one covers the clip in content time; a wrong one changes nothing', async () => {
    const editor = createTestHost(project({ main }))
    const preset = effectPresetItemOf(itemsOf('effect')[0]!)
    const drop = (data: unknown) =>
      timelinePresets.dropEffect(editor.getHost(), JSON.stringify(data), 'a')
    // The first drop lacks most fields; the second has them all but names an unknown shader.
    drop({ name: 'Nothing else' })
    drop({ ...preset, shaderType: 'sparkle' })
    await expect.poll(() => editor.failures).toHaveLength(2)
    expect(String(editor.failures[1])).toContain('unknown-scene-effect: ')
    // Revision 0 shows that neither failed drop wrote to the project.
    expect(editor.store.getSnapshot().revision).toBe(0)
    drop(preset)
    await expect
      .poll(() => editor.items()[0])
      .toMatchObject({ effects: [{ fromTicks: 0, toTicks: seconds(20) }] })
  })
})

describe('transitions', () => {
  // Four clips with cuts at 8, 12 and 16 seconds; the one at 12 already has a cross fade of 0.1 on
  // each side, which lengths reports as 0.2.
  function mountCuts() {
    const main = [
      video('a', 0, 8),
      video('b', 8, 4),
      video('c', 12, 4, { transitionOut: crossFade(0.1) }),
      video('d', 16, 1),
    ]
    const editor = mountPanel(TransitionsPanel, project({ main }))
    // The setting lives outside the mounted panel and would otherwise carry over into the next
    // test.
    onTestFinished(() => setTransitionApplyToAll(false))
    // One number per clip, for the transition at its end; the last clip has no cut after it and
    // stays at 0.
    const lengths = () =>
      (editor.items() as VisualClip[]).map(({ transitionOut }) =>
        ticksToSeconds((transitionOut?.beforeTicks ?? 0) + (transitionOut?.afterTicks ?? 0)),
      )
    return { ...editor, lengths }
  }

  test('a tile goes to the nearest cut, or one of the selected clip, and off again', async () => {
    const editor = mountCuts()
    // Second 10 is equally far from the cuts at 8 and 12; the earlier one is expected to win.
    await editor.editor.seek(10)
    await click('Cross dissolve')
    await expect.poll(editor.lengths).toEqual([0.6, 0, 0.2, 0])
    // Pressing the preset in use takes it off again.
    await click('Cross dissolve')
    await expect.poll(editor.lengths).toEqual([0, 0, 0.2, 0])
    // The last clip has a cut on its left side alone, and that transition is stored on the clip
    // before, at index 2.
    editor.selectItems('d')
    await click('Film burn')
    await expect.poll(editor.lengths).toEqual([0, 0, 1, 0])
    expect(editor.items()[2]).toMatchObject({
      transitionOut: { overlay: { kind: 'video', blend: 'screen', placement: 'top' } },
    })
  })

  test('a square project says why it has none, for longer than a toast lasts', async () => {
    const square = project({})
    Object.assign(square.display, { width: 500, height: 500 })
    mountPanel(TransitionsPanel, square)
    const reason = /^Transitions are only available/
    // Two matches are wanted, so a toast by itself does not pass.
    await expect.poll(() => page.getByText(reason).elements()).toHaveLength(2)
    expect(page.getByRole('button', { name: 'Cross dissolve' }).elements()).toEqual([])
  })

  test('with "apply to all", every cut follows the selected one', async () => {
    const editor = mountCuts()
    await click('Cross dissolve')
    await page.getByRole('checkbox').click()
    await click('Apply')
    // The third cut gives up its own 0.2 for the shared length.
    await expect.poll(editor.lengths).toEqual([0.6, 0.6, 0.6, 0])
    await expect
      .element(page.getByRole('alertdialog').or(page.getByRole('dialog')))
      .not.toBeInTheDocument()
    page.getByRole('slider').element().focus()
    // One step of the slider is 0.1 seconds, and it has to reach all three cuts.
    await userEvent.keyboard('{ArrowRight}')
    await expect.poll(editor.lengths).toEqual([0.7, 0.7, 0.7, 0])
    await click('Remove effect')
    expect([editor.lengths(), editor.failures]).toEqual([[0, 0, 0, 0], []])
  })
})
