/*
 * Describes a project's render job and works out which quality and frame rates a project of a
 * given size can be offered.
 */
import { z } from 'zod'

export const projectRenderSchema = z.object({
  id: z.string(),
  status: z.enum(['QUEUED', 'RENDERING', 'READY', 'FAILED']),
  progress: z.number().nullish(),
  queuePosition: z.number().nullish(),
  videoUrl: z.string().nullish(),
  downloadUrl: z.string().nullish(),
  fps: z.number(),
  revision: z.number(),
  createdAt: z.string().nullish(),
  error: z.object({ code: z.string(), message: z.string().nullish() }).nullish(),
})
export type ProjectRender = z.infer<typeof projectRenderSchema>

/**
 * The order matters: `renderCapabilities` takes the first rate as the default and the second as
 * the maximum.
 */
export const RENDER_FRAME_RATES = [30, 60] as const

export type RenderCapabilities = {
  default: { quality: number; fps: number }
  max: { quality: number; fps: number }
  qualityOptions: number[]
  fpsOptions: number[]
}

export function renderCapabilities(size: { width: number; height: number }): RenderCapabilities {
  // Quality is the shorter side, so 1920 by 1080 and 1080 by 1920 both give 1080, the single
  // option offered.
  const quality = Math.min(size.width, size.height)
  return {
    default: { quality, fps: RENDER_FRAME_RATES[0] },
    max: { quality, fps: RENDER_FRAME_RATES[1] },
    qualityOptions: [quality],
    fpsOptions: [...RENDER_FRAME_RATES],
  }
}
