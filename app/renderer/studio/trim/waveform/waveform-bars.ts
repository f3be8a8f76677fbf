/**
 * Works out the bars for the visible part of the media and paints them. `waveformBarsOf` does the
 * geometry in CSS pixels and touches no canvas; `drawWaveformBars` fits the canvas to the screen's
 * pixel density and paints what it gets back.
 */
const BAR_WIDTH = 3
const BAR_PITCH = 4
const LOWEST_BAR = 2

export type WaveformView = {
  /** Fractions of the media. */
  visibleStart: number
  visibleEnd: number
  /** Percent of the view. */
  trimStartPct: number
  trimEndPct: number
}

/** Bars are counted over the whole media, so that panning moves them without resampling. */
export function waveformBarsOf(peaks: Float32Array, view: WaveformView, width: number) {
  const slots = Math.floor(width / BAR_PITCH)
  const span = view.visibleEnd - view.visibleStart
  if (span <= 0 || slots <= 0) return []
  // For 1000 peaks, a width of 400 and a view from 0.25 to 0.75 there are 100 slots, 5 peaks per
  // bar, 200 bars in total and a shift of 200 pixels.
  const peaksPerBar = (span * peaks.length) / slots
  const total = Math.ceil(slots / span)
  const shift = total * BAR_PITCH * view.visibleStart
  // One bar more on either side covers those cut by the edges. In the same example bars 49 to 151
  // are drawn.
  const first = Math.max(0, Math.floor(shift / BAR_PITCH) - 1)
  const last = Math.min(total - 1, Math.ceil((shift + width) / BAR_PITCH) + 1)
  return Array.from({ length: last - first + 1 }, (_, offset) => {
    const left = (first + offset) * BAR_PITCH - shift
    const centrePct = ((left + BAR_WIDTH / 2) / width) * 100
    return {
      left,
      value: peaks[Math.min(Math.floor((first + offset) * peaksPerBar), peaks.length - 1)] ?? 0,
      isSelected: view.trimStartPct <= centrePct && centrePct <= view.trimEndPct,
    }
  })
}

export function drawWaveformBars(
  canvas: HTMLCanvasElement,
  peaks: Float32Array,
  view: WaveformView,
  colors: { selected: string; other: string },
): void {
  const context = canvas.getContext('2d')
  const { clientWidth: width, clientHeight: height } = canvas
  if (!context || width === 0 || height === 0) return
  const scale = window.devicePixelRatio || 1
  const [pixelsWide, pixelsHigh] = [Math.round(width * scale), Math.round(height * scale)]
  // Setting a canvas's size clears it and allocates it anew, even when the value is the same.
  if (canvas.width !== pixelsWide) canvas.width = pixelsWide
  if (canvas.height !== pixelsHigh) canvas.height = pixelsHigh
  // Replaces the transform; `scale` would multiply with that of the previous drawing.
  context.setTransform(scale, 0, 0, scale, 0, 0)
  context.clearRect(0, 0, width, height)
  // Rounds to whole device pixels to keep edges sharp: at a density of 1.5, 3.25 becomes 5 / 1.5,
  // about 3.33.
  const snapped = (length: number) => Math.round(length * scale) / scale
  for (const { left, value, isSelected } of waveformBarsOf(peaks, view, width)) {
    const barHeight = snapped(Math.max(LOWEST_BAR, value * height))
    context.fillStyle = isSelected ? colors.selected : colors.other
    context.beginPath()
    context.roundRect(snapped(left), snapped((height - barHeight) / 2), BAR_WIDTH, barHeight, 1)
    context.fill()
  }
}
