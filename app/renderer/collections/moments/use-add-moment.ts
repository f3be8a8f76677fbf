import { useTranslation } from 'react-i18next'

import { useClipsStudio } from '../../clip-tools/studio/index.ts'
import { showToast, showUndoToast } from '../../design-system/index.ts'
import {
  type HighlightMoment,
  type HighlightMoments,
  MAX_MOMENT_MS,
} from '../../foundation/api/index.ts'
import { useMomentChanges } from './moment-queries.ts'
import {
  MAX_CUSTOM_MOMENTS,
  MIN_MOMENT_MS,
  type MomentProblem,
  momentSaveErrorMessage,
} from './moment-rules.ts'

/** Picks a stretch of the source as a moment: a new one, or a change of one that is watched. */
export function useAddMoment(highlight: HighlightMoments) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'moments' })
  const studio = useClipsStudio()
  const { addMoment, deleteMoment } = useMomentChanges(highlight)

  const refuse = (problem: MomentProblem) =>
    void showToast({
      status: 'error',
      title: t('errors.save_failed_title'),
      description: t(`errors.${problem}`),
    })

  async function save(startMs: number, endMs: number, watched?: HighlightMoment): Promise<void> {
    if (endMs - startMs < MIN_MOMENT_MS) return refuse('invalid_moment')
    try {
      await addMoment({ startMs, endMs, ...(watched?.title && { title: watched.title }) })
      showUndoToast(t('toast.added'))
      if (watched?.origin === 'CUSTOM') await deleteMoment(watched.momentId)
    } catch (error) {
      refuse(momentSaveErrorMessage(error))
    }
  }

  const pick = (watched?: HighlightMoment) =>
    studio?.pickSourceRange({
      range: watched ? { startTime: watched.startMs / 1000, endTime: watched.endMs / 1000 } : null,
      maxSecs: MAX_MOMENT_MS / 1000,
      requireChanges: watched !== undefined,
      onPick: ({ startTime, endTime }) =>
        void save(Math.round(startTime * 1000), Math.round(endTime * 1000), watched),
    })

  const ownCount = highlight.moments.filter(({ origin }) => origin === 'CUSTOM').length
  return {
    canPick: studio?.canCreate ?? false,
    add: () => (ownCount >= MAX_CUSTOM_MOMENTS ? refuse('too_many_moments') : pick()),
    watch: pick,
  }
}
