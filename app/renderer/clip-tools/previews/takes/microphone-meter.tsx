/*
 * Shows the live level of a microphone as a row of bars. React renders the bars once; a loop of
 * animation frames then reads the analyser and writes each bar's scale directly, without rendering
 * again.
 */
import { useEffect, useRef } from 'react'

const BAR_COUNT = 28
const LOWEST_BAR = 0.06

/** The bars cover the lower half of the spectrum, where a voice is. */
export function MicrophoneMeter({ analyser }: { analyser: AnalyserNode }) {
  const meter = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const bars = meter.current!.querySelectorAll('span')
    const levels = new Uint8Array(analyser.frequencyBinCount)
    let frame = requestAnimationFrame(function draw() {
      analyser.getByteFrequencyData(levels)
      bars.forEach((bar, index) => {
        // With 1024 bins, the first bar reads bin 17 and the last bin 494, so both ends of the
        // range are left out.
        const level = levels[Math.floor(((index + 1) / (BAR_COUNT + 1)) * (levels.length / 2))]!
        bar.style.scale = `1 ${Math.max(LOWEST_BAR, level / 255)}`
      })
      frame = requestAnimationFrame(draw)
    })
    // `frame` always holds the latest request, so this ends the loop on unmount or when the
    // analyser changes.
    return () => cancelAnimationFrame(frame)
  }, [analyser])
  return (
    <div ref={meter} aria-hidden className="flex h-10 gap-0.5">
      {Array.from({ length: BAR_COUNT }, (_, index) => (
        <span key={index} className="flex-1 rounded-full bg-recording" />
      ))}
    </div>
  )
}
