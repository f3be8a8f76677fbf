import { useTranslation } from 'react-i18next'

import { useCreateClip } from '../../clip-tools/studio/index.ts'
import { showToast, showUndoToast } from '../../design-system/index.ts'
import type { HighlightMoment } from '../../foundation/api/index.ts'
import { momentUseErrorMessage } from './moment-rules.ts'
import { useMomentMarks } from './use-moment-marks.ts'

export function useMomentClipCreation(collectionId: string, mediaId: string) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'moments' })
  const createClip = useCreateClip(collectionId)
  const used = useMomentMarks()
  const creating = useMomentMarks()

  async function createClipOf(moment: HighlightMoment): Promise<void> {
    const { startMs, endMs, title } = moment
    creating.add(moment)
    try {
      await createClip.mutateAsync({ mediaId, startMs, endMs, ...(title && { title }) })
      used.add(moment)
      showUndoToast(t('toast.used'))
    } catch (error) {
      showToast({
        status: 'error',
        title: t('errors.use_failed_title'),
        description: t(`errors.${momentUseErrorMessage(error)}`),
      })
    }
    creating.remove(moment)
  }
  return { isUsed: used.has, isCreating: creating.has, createClipOf }
}
