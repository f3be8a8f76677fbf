import { BaseTexture, MIPMAP_MODES, Texture, WRAP_MODES } from '../../../scene-graph/index.ts'

export type PaintRequest = {
  width: number
  height: number
  paint: (context: CanvasRenderingContext2D, width: number, height: number) => void
}

export type CanvasTextureEntry = { signature: string; texture: Texture; canvas: HTMLCanvasElement }

/**
 * Vector graphics switch every texture they fill with to repeating, which would bring the first
 * colour of a gradient back at its last edge.
 */
class ClampedBaseTexture extends BaseTexture {
  override get wrapMode(): WRAP_MODES {
    return WRAP_MODES.CLAMP
  }

  override set wrapMode(_ignored: WRAP_MODES) {}
}

/** Painted textures, one for each id, painted again when the id's signature changes. */
export class CanvasTextureCache {
  private readonly entries = new Map<string, CanvasTextureEntry>()

  get(id: string, signature: string, request: PaintRequest): CanvasTextureEntry {
    const known = this.entries.get(id)
    if (known?.signature === signature) return known
    if (known) free(known)

    const canvas = document.createElement('canvas')
    canvas.width = Math.max(1, Math.ceil(request.width))
    canvas.height = Math.max(1, Math.ceil(request.height))
    const context = canvas.getContext('2d', { willReadFrequently: true })
    if (context) request.paint(context, canvas.width, canvas.height)
    const texture = new Texture(new ClampedBaseTexture(canvas, { mipmap: MIPMAP_MODES.OFF }))
    const entry = { signature, texture, canvas }
    this.entries.set(id, entry)
    return entry
  }

  destroy(): void {
    for (const entry of this.entries.values()) free(entry)
    this.entries.clear()
  }
}

function free({ texture, canvas }: CanvasTextureEntry): void {
  texture.destroy(true)
  // The pixels go now, not whenever the canvas is collected.
  canvas.width = 0
}
