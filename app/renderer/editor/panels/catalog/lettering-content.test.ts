/*
 * Runs the catalogue content of a test service through the same import and edit functions that the
 * editor panels use. One signed-in domain is shared by the tests, and a common base project
 * receives the styles, animations and texts. Files behind the items are fetched as JSON and
 * checked for property issues.
 */
import {
  type Composition,
  parseComposition,
  placeItem,
  timedAnimationsOfPhase,
  walkItems,
} from '@kavrix/editor-document'
import { captions, project, text, video } from '@kavrix/editor-document/testing'
import { findHostedFont } from '@kavrix/engine/fonts'
import { parseInlineLottie } from '@kavrix/engine/lottie-document'
import { applyLottieProperties } from '@kavrix/project-import'
import { afterAll, beforeAll, expect, test } from 'vitest'

import type { Domain } from '../../../foundation/api/index.ts'
import {
  startTestService,
  type TestService,
} from '../../../foundation/api/testing/signed-in-domain.ts'
import { captionStyleFromPreset } from '../../captions/presets/index.ts'
import { applyCaptionStyle } from '../../captions/settings/index.ts'
import { newRowAboveTop } from '../../commands/index.ts'
import { fetchMediaJson } from '../../media-files.ts'
import { overridesAfterSwap, withIcon } from '../lottie/icons/swap-lottie-icon.ts'
import { importAnimatedText } from '../text/presets/animated-text.ts'
import { presetTextAnimations } from '../text/presets/index.ts'

const ICON_KEYS = ['fb', 'ig', 'kick', 'telegram', 'tt', 'tw', 'w', 'web', 'x', 'yt']

const base: Composition = project(
  { main: [video('film', 0, 9, { captioned: {} })] },
  { captions: captions({ film: [] }) },
)

let service: TestService
let domain: Domain

beforeAll(async () => {
  service = await startTestService()
  domain = await service.signIn('sam@kavrix.test')
})
afterAll(() => service.stop())

async function itemsOf(kind: string) {
  const items = await domain.getCatalogContext().listAllItems(kind, {})
  // The tests assert inside loops, so without this check an empty catalogue would pass them.
  expect(items.length).toBeGreaterThan(5)
  return items
}

test('every caption style of the local service gives sound settings in a hosted font', async () => {
  for (const { itemId, name, payload } of await itemsOf('caption-style')) {
    const style = captionStyleFromPreset({ id: Number(itemId), data: payload.style }, base)
    // The result is dropped: a throw from either call is what fails the test here.
    parseComposition(applyCaptionStyle(base, style, { kind: 'all' }))
    expect(findHostedFont(String(style.style.fontFamily)), name).toBeDefined()
    expect(style.layout.maxWidth, name).toBeGreaterThan(0.5)
  }
})

test('every text animation plays in its phase and is known again by its id', async () => {
  for (const { itemId: id, name, payload } of await itemsOf('text-animation')) {
    const animated = presetTextAnimations(base, text('title', 0, 5), { id, data: payload })
    // Exactly one phase, the one named by the catalogue record, so phases[0] below is that phase.
    expect(animated.phases, name).toEqual([payload.phase])
    const [animation] = timedAnimationsOfPhase(animated, animated.phases[0]!)
    expect([animation?.presetId, animation?.disabled], name).toEqual([id, undefined])
  }
})

test('every animated text can be placed; groups follow their palette and badges take every icon', async () => {
  for (const { name, variant, facets } of await itemsOf('animated-text')) {
    const { item, media } = await importAnimatedText(base, await fetchMediaJson(variant.fileUrl!))
    parseComposition(placeItem(base, newRowAboveTop(base), item).project)
    // Single items are done once they import and place; the palette checks below need a group.
    if (item.kind !== 'group') continue
    const lottie = [...walkItems([item])]
      .map((span) => span.item)
      .find((clip) => clip.kind === 'lottie')!
    expect(JSON.stringify(lottie.overrides), name).toContain('"slot"')
    // Swapping icons concerns the social badges alone; other groups end here.
    if (!facets.collection!.includes('social-icons')) continue
    const data = parseInlineLottie(
      media[0]!.source.type === 'url' ? media[0]!.source.url : '',
    ) as object
    // The override that colours the icon, kept to compare with what is left after a swap.
    const paint = lottie.overrides!.find(({ path }) => path.includes('icon_'))!
    for (const key of ICON_KEYS) {
      // Icons lie beside the animation's own folder: for /a/b/c.json the key 'fb' resolves to
      // /a/icons/fb.json.
      const icon = await fetchMediaJson(new URL(`../icons/${key}.json`, variant.fileUrl!).href)
      const swapped = withIcon(data, icon)
      expect(applyLottieProperties(swapped).issues, key).toEqual([])
      // The icon's paint has to come through the swap unchanged and as the last override.
      expect(overridesAfterSwap(lottie, data, swapped).at(-1), name).toEqual(paint)
    }
  }
})

test('every motion background is a sound animation, and one has texts', async () => {
  const texts = []
  for (const { name, variant } of await itemsOf('motion-background')) {
    const { issues, properties } = applyLottieProperties(await fetchMediaJson(variant.fileUrl!))
    expect(issues, name).toEqual([])
    texts.push(...properties.filter(({ type }) => type === 'text').map(({ value }) => value))
  }
  // The list gathers the texts of all backgrounds in catalogue order, so exactly these two may
  // occur in the whole catalogue.
  expect(texts).toEqual(['NEW', 'EPISODE'])
})
