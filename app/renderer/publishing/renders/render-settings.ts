import {
  RENDER_FRAME_RATES,
  type RenderCapabilities,
  type RenderFrameRate,
  USUAL_RENDER_FRAME_RATE,
} from '../../foundation/api/index.ts'

export type RenderSettings = { quality: number; fps: number }
export type SavedRenderSettings = Partial<RenderSettings>

/** The highest rate on offer that is not above the given one, else the lowest. */
export function normalizeRenderFps(fps: number = USUAL_RENDER_FRAME_RATE): RenderFrameRate {
  return RENDER_FRAME_RATES.findLast((rate) => rate <= fps) ?? RENDER_FRAME_RATES[0]
}

/** From the person's preferences, which the service keeps unchecked. Null when nothing is saved. */
export function savedRenderSettingsOf(stored: unknown): SavedRenderSettings | null {
  const fields = (stored ?? {}) as Record<string, unknown>
  const [quality, fps] = [fields.quality, fields.fps].map((value) =>
    typeof value === 'number' ? value : undefined,
  )
  return quality === undefined && fps === undefined ? null : { quality, fps }
}

export function initialRenderSettings(
  capabilities: RenderCapabilities,
  saved: SavedRenderSettings | null,
): RenderSettings {
  const { default: usual, max, qualityOptions } = capabilities
  const bound = Math.min(saved?.quality ?? usual.quality, max.quality)
  const fitting = qualityOptions.filter((quality) => quality <= bound)
  return {
    quality: fitting.length > 0 ? Math.max(...fitting) : (qualityOptions[0] ?? bound),
    fps: normalizeRenderFps(Math.min(saved?.fps ?? usual.fps, max.fps)),
  }
}

export const qualityLabel = (quality: number): string => (quality === 2160 ? '4K' : `${quality}p`)

export const fpsLabel = (fps: number): string => `${fps}fps`

export function renderSettingsLabel({ quality, fps }: RenderSettings): string {
  return `${qualityLabel(quality)} · ${fpsLabel(fps)}`
}
