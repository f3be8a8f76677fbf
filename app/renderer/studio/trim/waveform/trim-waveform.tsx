/*
 * Shows loudness as bars on a canvas, or a notice while the peaks are on their way. `usePeaks`
 * starts the load and reads its result from the cache of peaks.ts; its own state only records
 * which source has settled, which brings the render that finds the peaks. A layout effect then
 * paints them.
 */
import { memo, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { ShimmerText, Spinner } from '../../../design-system/index.ts'
import { cachedPeaksOf, loadPeaks, peakCountOf, type PeaksSource } from './peaks.ts'
import { drawWaveformBars, type WaveformView } from './waveform-bars.ts'

type TrimWaveformProps = WaveformView & {
  audioWaveUrl: string | undefined
  localMediaUrl: string | undefined
  containerWidth: number
  mediaDuration: number
}

/** Without peaks the bar stays empty: trimming needs none. */
function usePeaks(kind: PeaksSource['kind'], url: string | undefined, count: number) {
  // The effect depends on this object's identity and `isAnalysing` compares it. A new object on
  // each render would start the load again after every settling.
  const source = useMemo(() => (url ? { kind, url, count } : undefined), [kind, url, count])
  const [settled, setSettled] = useState<PeaksSource>()
  useEffect(() => {
    if (!source) return
    const wanted = new AbortController()
    // Serves success and failure alike, so a failed load also ends the notice. An aborted one must
    // not touch the state, as another source may have taken its place.
    const settle = () => wanted.signal.aborted || setSettled(source)
    loadPeaks(source, wanted.signal).then(settle, settle)
    return () => wanted.abort()
  }, [source])
  const peaks = source && cachedPeaksOf(source)
  return { peaks, isAnalysing: source !== undefined && !peaks && settled !== source }
}

function barColorsOf(canvas: HTMLCanvasElement) {
  const style = getComputedStyle(canvas)
  return {
    selected: style.getPropertyValue('--color-main-variant').trim() || 'rgb(0 100 200)',
    other: style.getPropertyValue('--color-basic').trim() || 'rgb(128 128 128)',
  }
}

export const TrimWaveform = memo(function TrimWaveform({
  audioWaveUrl,
  localMediaUrl,
  mediaDuration,
  containerWidth,
  ...view
}: TrimWaveformProps) {
  const { t } = useTranslation('studio')
  // A finished list of peaks is preferred to decoding the local media.
  const { peaks, isAnalysing } = usePeaks(
    audioWaveUrl ? 'precomputed' : 'local',
    audioWaveUrl || localMediaUrl,
    peakCountOf(mediaDuration),
  )
  const canvas = useRef<HTMLCanvasElement>(null)
  const colors = useRef<ReturnType<typeof barColorsOf>>(undefined)
  // Has no dependency list because `view` is a new object on each render; `memo` keeps renders
  // with unchanged props away. Drawing before the browser paints avoids showing an empty canvas. A
  // new `containerWidth` matters only for the render it causes: the drawing measures the canvas
  // itself.
  useLayoutEffect(() => {
    if (!canvas.current || !peaks || containerWidth === 0) return
    drawWaveformBars(canvas.current, peaks, view, (colors.current ??= barColorsOf(canvas.current)))
  })
  if (!isAnalysing) return peaks && <canvas ref={canvas} className="size-full" />
  return (
    <div role="status" className="flex size-full items-center justify-center gap-2 text-body-2">
      <Spinner size="sm" intent="main" />
      <ShimmerText className="mx-0">{t('trim.waveform_generating')}</ShimmerText>
    </div>
  )
})
