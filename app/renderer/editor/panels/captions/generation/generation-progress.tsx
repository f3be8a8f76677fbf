/*
 * Shows a progress bar driven by elapsed time alone, redrawn each animation frame; it knows
 * nothing of the real work.
 */
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { ProgressBar } from '../../../../design-system/index.ts'

export type GenerationTiming = { startedAt: number; expectedMs: number }

/** An estimate in percent: quick at first, and never quite done. */
function captionGenerationProgress(elapsedMs: number, expectedMs: number): number {
  // An expected time of 0 counts as used up, which avoids dividing by zero.
  const share = expectedMs > 0 ? Math.min(1, elapsedMs / expectedMs) : 1
  // A quarter of the expected time gives 40, half gives 80 and all of it 95, where the bar stays.
  return share <= 0.5 ? share * 160 : 80 + (share - 0.5) * 30
}

export function GenerationProgress({ startedAt, expectedMs }: GenerationTiming) {
  const { t } = useTranslation('editor')
  const [percent, setPercent] = useState(0)
  useEffect(() => {
    let frame = requestAnimationFrame(function advance() {
      setPercent(Math.round(captionGenerationProgress(performance.now() - startedAt, expectedMs)))
      frame = requestAnimationFrame(advance)
    })
    // The variable holds the latest request, so this stops the loop.
    return () => cancelAnimationFrame(frame)
  }, [startedAt, expectedMs])
  const label = t('captions_panel.generating')
  return (
    <div className="flex flex-1 flex-col items-center justify-center gap-3 px-8">
      <p className="text-body-2 font-medium">{label}</p>
      <ProgressBar aria-label={label} value={percent} />
    </div>
  )
}
