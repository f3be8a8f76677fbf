/*
 * Prepares what text layout needs from clips and captions. The style lists of textStylesOf and
 * captionStylesOf lead to the background textures, which collectBackgroundTextures resolves to
 * images and textLayoutInput can pass on with the clip's text and times.
 */
import type {
  CaptionSettings,
  PaletteSlots,
  TextClip,
  TextStyle,
  Tick,
} from '@kavrix/editor-document'

import type { Size } from '../../compositor/index.ts'
import type { TextClipRequest, TextTexture, TextTextures } from '../../text/clips/index.ts'
import type { MissingSource } from './frame-plan.ts'
import { isStillImage, type MediaMap } from './project-media.ts'

export type TextLayoutInput = TextClipRequest

export type MeasureText = (input: TextLayoutInput) => Size

/**
 * Entries may be undefined, where a run or caption part has no style; backgroundTextureIdsOf skips
 * them.
 */
export type StyleList = readonly (Pick<TextStyle, 'backgrounds' | 'fontFamily'> | undefined)[]

export const textStylesOf = ({ text }: TextClip): StyleList => [
  text.style,
  ...text.runs.map(({ style }) => style),
]

export const captionStylesOf = (settings: Partial<CaptionSettings>): StyleList => [
  settings.style,
  settings.activeWord,
  settings.activeLine,
]

export const backgroundTextureIdsOf = (styles: StyleList): string[] =>
  styles
    .flatMap((style) => style?.backgrounds ?? [])
    .flatMap(({ look }) => (look.kind === 'shape' && look.texture ? [look.texture.assetId] : []))

export function collectBackgroundTextures(
  media: MediaMap,
  styles: StyleList,
  missing: MissingSource[],
  itemId: string,
): TextTextures {
  const textures = new Map<string, TextTexture>()
  // The set makes an asset shared by several styles be looked up, and reported as missing, only
  // once.
  for (const assetId of new Set(backgroundTextureIdsOf(styles))) {
    const asset = media.get(assetId)
    // Only the first frame of a still image will do: a GIF or video counts as missing, just like
    // an absent asset.
    const still = asset && isStillImage(asset) ? asset : undefined
    const image = still?.frames[0]?.image
    if (image) textures.set(assetId, { key: still.key, image })
    else missing.push({ assetId, itemId })
  }
  return textures
}

/**
 * With intrinsic sizing no bounds are passed, so the transform's size does not reach the layout.
 */
export const textLayoutInput = (
  clip: TextClip,
  contentTicks: Tick,
  elapsedTicks: Tick,
  palette: PaletteSlots = {},
  textures?: TextTextures,
): TextLayoutInput => ({
  definition: clip.text,
  animations: clip.animations,
  elapsedTicks,
  durationTicks: clip.durationTicks,
  contentTicks,
  palette,
  bounds:
    clip.sizing.mode === 'intrinsic'
      ? undefined
      : { width: clip.transform.width, height: clip.transform.height },
  textures,
})
