/*
 * Shows gradient presets and image textures in one grid. A gradient is a paint that can be applied
 * directly, whereas a texture must first be imported as media, so it is passed to choose as a
 * task.
 */
import { type Backdrop, deepEqual, mediaFromUrl } from '@kavrix/editor-document'
import { staticAssetUrl } from '@kavrix/engine/catalogue'
import { useTranslation } from 'react-i18next'

import { GRADIENT_PRESETS, gradientCss } from '../../../../design-system/index.ts'
import { NamedTile, TileGrid, TilePicture } from '../../parts/index.ts'
import type { BackgroundChoice } from './background-choice.ts'
import { assetUrlOf } from './background-edits.ts'

const backgroundTextures = [
  'sunrise-haze',
  'peach-swirl',
  'spectrum',
  'electric',
  'cotton-candy',
  'ice',
  'lavender-mist',
  'paper-curves',
] as const

export function TextureBackgroundsTab({ host, current, choose }: BackgroundChoice) {
  const { t } = useTranslation('editor')
  // Fetches the whole table of names in one call; a gradient without an entry shows its id.
  const gradientNames: Record<string, string | undefined> = t(
    'background_panel.textures.gradient_names',
    { returnObjects: true },
  )
  const currentUrl = current?.kind === 'media' ? assetUrlOf(host, current.assetId) : undefined
  return (
    <TileGrid>
      {GRADIENT_PRESETS.map(({ id, angle, stops }) => {
        // Built in the form in which it is applied, because the pressed state compares content: a
        // paint carries no preset id. The stops are cloned so the document does not share the
        // preset's own objects.
        const backdrop: Backdrop = {
          kind: 'paint',
          paint: { gradient: 'linear', angle, stops: structuredClone(stops) },
        }
        return (
          <NamedTile
            key={id}
            name={gradientNames[id] ?? id}
            isPressed={deepEqual(current, backdrop)}
            onClick={() => choose(backdrop)}
          >
            <span style={{ background: gradientCss({ angle, stops }) }} />
          </NamedTile>
        )
      })}
      {backgroundTextures.map((id) => {
        // The same address is imported and compared with the current one, which is how a chosen
        // texture is recognised.
        const url = staticAssetUrl(`textures/${id}.webp`)
        return (
          <NamedTile
            key={id}
            name={t(`background_panel.textures.texture_names.${id}`)}
            isPressed={url === currentUrl}
            onClick={() =>
              choose(async () => ({
                kind: 'media',
                assetId: await host.media.import(mediaFromUrl(url, 'image', id)),
              }))
            }
          >
            <TilePicture src={staticAssetUrl(`textures/${id}-thumb.webp`)} />
          </NamedTile>
        )
      })}
    </TileGrid>
  )
}
