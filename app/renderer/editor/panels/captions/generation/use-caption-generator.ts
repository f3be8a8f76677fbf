/*
 * Gives the panel a generate function and the timing of the current run. It settles style,
 * fallback language and expected time, hands the sources on, and throws one error that joins all
 * failures.
 */
import type { PublicCaptionStyle } from '@kavrix/service-records'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { useDomain } from '../../../../foundation/api/index.ts'
import { FALLBACK_LOCALE, isSupportedLocale } from '../../../../foundation/locale/index.ts'
import type { CaptionSource } from '../../../captions/index.ts'
import { captionStyleFromPreset } from '../../../captions/presets/index.ts'
import type { EditorHost } from '../../../host/index.ts'
import { generateCaptions } from './generate-captions.ts'
import type { GenerationTiming } from './generation-progress.tsx'

const EXPECTED_MS_PER_SECOND = 300

export function useCaptionGenerator(host: EditorHost) {
  const { t, i18n } = useTranslation('native-editor')
  const { domain } = useDomain()
  const [running, setRunning] = useState<GenerationTiming>()

  async function generate(sources: CaptionSource[], preset: PublicCaptionStyle | undefined) {
    // Thrown before the run is marked as started, so no progress is left showing.
    if (!preset) throw new Error('No caption style is loaded')
    const style = captionStyleFromPreset(preset, host.project)
    // Drops the region: 'fr-CA' becomes 'fr'.
    const language = i18n.language.split('-')[0]!
    const seconds = sources.reduce((sum, { durationSeconds }) => sum + durationSeconds, 0)
    // Sixty seconds of video give 18,000 ms.
    setRunning({ startedAt: performance.now(), expectedMs: seconds * EXPECTED_MS_PER_SECOND })
    const failures = await generateCaptions(sources, {
      host,
      captions: domain.getCaptionsContext(),
      style,
      fallbackLocale: isSupportedLocale(language) ? language : FALLBACK_LOCALE,
    })
    // Reached even when sources fail, as those failures come back as a list instead of a
    // rejection.
    setRunning(undefined)
    if (failures.length > 0) {
      throw new Error(`${t('captions.error_description')} ${failures.map(String).join('; ')}`)
    }
  }

  return { running, generate }
}
