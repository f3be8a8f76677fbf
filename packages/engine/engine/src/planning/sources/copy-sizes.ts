import type { CornerBox } from '@kavrix/editor-document'

import type { Rectangle, Size } from '../../compositor/index.ts'
import { getDeviceBudgets } from '../../device/index.ts'
import { declareTraceEvents, traceEvent } from '../../trace/index.ts'
import { type PictureDemand, powerOfTwoStep, type SourceView } from '../plans/index.ts'
import type { CopySetting, SourceStore } from './source-store.ts'

export const DEFAULT_COPY_SETTING: CopySetting = { size: 'drawn', cropGrid: 128 }

export type CopySize = Size & {
  /** The scale of the copy relative to the source. */
  step: number
  /** The whole source at that step. */
  full: Size
  region?: Rectangle
}

/** What a region is measured in: images are scaled and then cut, frames of videos cut first. */
type RegionPixels = 'copy' | 'source'

const copyTrace = declareTraceEvents('copy', { STEP_CHANGE: traceEvent({ phase: 'counter' }) })

const scaled = ({ width, height }: Size, step: number): Size => ({
  width: Math.max(1, Math.round(width * step)),
  height: Math.max(1, Math.round(height * step)),
})

/** On a grid, so that panning over a source does not ask for a new copy in every frame. */
function gridSpanOf(start: number, length: number, pixels: number, grid: number): [number, number] {
  const last = Math.floor((pixels - 1) / grid) * grid
  const from = Math.min(last, Math.max(0, Math.floor((start * pixels) / grid + 1e-9) * grid))
  const to = Math.min(pixels, Math.ceil(((start + length) * pixels) / grid - 1e-9) * grid)
  return [from, Math.max(from + 1, to)]
}

function copySizeAt(
  step: number,
  size: Size,
  setting: CopySetting,
  window: CornerBox | undefined,
  mode: RegionPixels,
): CopySize {
  const full = scaled(size, step)
  if (setting.size === 'source' || !window) return { ...full, step, full }
  const [left, right] = gridSpanOf(window.x, window.width, full.width, setting.cropGrid)
  const [top, bottom] = gridSpanOf(window.y, window.height, full.height, setting.cropGrid)
  const cut = { width: right - left, height: bottom - top }
  if (cut.width === full.width && cut.height === full.height) return { ...full, step, full }
  if (mode === 'copy') return { ...cut, step, full, region: { x: left, y: top, ...cut } }
  const [x, y] = [Math.floor(left / step), Math.floor(top / step)]
  const region = {
    x,
    y,
    width: Math.max(1, Math.min(size.width, Math.ceil(right / step)) - x),
    height: Math.max(1, Math.min(size.height, Math.ceil(bottom / step)) - y),
  }
  return { ...scaled(region, step), step, full, region }
}

/** An eighth of the largest texture is left to effects, which draw around a picture. */
const longestSide = (): number => (getDeviceBudgets().device.maxTextureSize ?? Infinity) * (7 / 8)

export function sourceCopySize(
  size: Size,
  scale: number,
  setting: CopySetting,
  window?: CornerBox,
  mode: RegionPixels = 'source',
): CopySize {
  const isDrawn = setting.size === 'drawn'
  const step = isDrawn ? powerOfTwoStep(Math.max(size.width, size.height), scale) : 1
  const copy = copySizeAt(step, size, setting, window, mode)
  const excess = Math.max(copy.width, copy.height) / longestSide()
  return excess > 1 ? copySizeAt(step / excess, size, setting, window, mode) : copy
}

/** The clip's own copy first, then those of its layout cells. */
export function copySizesOfDemand({ copy }: SourceStore, demand: PictureDemand): CopySize[] {
  if (demand.kind === 'lottie') return [sourceCopySize(demand.asset, demand.scale, copy)]
  const size = demand.kind === 'video' ? demand.asset.video : demand.asset
  const mode = demand.kind === 'video' ? 'source' : 'copy'
  const views: SourceView[] = [demand, ...(demand.cells ?? [])]
  return views.map(({ scale, window }) => sourceCopySize(size, scale, copy, window, mode))
}

/** The same, counting how often a caller's copy changes: every change is a new upload. */
export function trackedCopySizes(
  store: SourceStore,
  caller: string,
  demand: PictureDemand,
): CopySize[] {
  const { steps, windows, stats } = store
  const { key, kind } = demand
  const sizes = copySizesOfDemand(store, demand)
  const { step, region = null } = sizes[0]!
  const from = steps.get(caller) ?? step
  if (from !== step) {
    stats.stepChanges[kind] += 1
    copyTrace.STEP_CHANGE({ key, kind, from, to: step, changes: stats.stepChanges[kind] })
  }
  const window = JSON.stringify(region)
  if ((windows.get(caller) ?? window) !== window) stats.windowChanges[kind] += 1
  steps.set(caller, step)
  windows.set(caller, window)
  return sizes
}

export const regionWindow = (whole: Size, region?: Rectangle): CornerBox | undefined =>
  region && {
    x: region.x / whole.width,
    y: region.y / whole.height,
    width: region.width / whole.width,
    height: region.height / whole.height,
  }
