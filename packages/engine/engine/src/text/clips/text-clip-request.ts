import type { PaletteSlots, TextAnimation, TextDefinition, Tick } from '@kavrix/editor-document'

import type { BackgroundPicture } from '../backgrounds/index.ts'

/** The picture of a textured background; equal keys stand for equal pictures. */
export type TextTexture = { key: string; image: BackgroundPicture }
/** By asset id. */
export type TextTextures = ReadonlyMap<string, TextTexture>

/** One text clip at one moment. */
export type TextClipRequest = {
  definition: TextDefinition
  animations?: readonly TextAnimation[]
  elapsedTicks: Tick
  durationTicks: Tick
  /** Where keyframe tracks are read. */
  contentTicks: Tick
  palette: PaletteSlots
  /** The fixed box that the text stands in; absent where the text gives the size. */
  bounds?: { width: number; height: number }
  textures?: TextTextures
}

export function textureKeysOf(textures: TextTextures = new Map()): Record<string, string> {
  const ids = [...textures.keys()].sort()
  return Object.fromEntries(ids.map((id) => [id, textures.get(id)!.key]))
}
