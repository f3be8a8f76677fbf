import { useTranslation } from 'react-i18next'

import { showToast, showUndoToast } from '../../design-system/index.ts'
import type { HighlightMoment, HighlightMoments } from '../../foundation/api/index.ts'
import { useMomentChanges } from './moment-queries.ts'
import { momentSaveErrorMessage } from './moment-rules.ts'
import { useMomentMarks } from './use-moment-marks.ts'

export function useMomentRemoval(highlight: HighlightMoments) {
  const { t } = useTranslation('collection_v2')
  const { deleteMoment } = useMomentChanges(highlight)
  const hidden = useMomentMarks()

  const commit = (moment: HighlightMoment) =>
    deleteMoment(moment.momentId).catch((error: unknown) => {
      hidden.remove(moment)
      showToast({
        status: 'error',
        title: t('moments.errors.delete_failed_title'),
        description: t(`moments.errors.${momentSaveErrorMessage(error)}`),
      })
    })

  function remove(moment: HighlightMoment): void {
    hidden.add(moment)
    showUndoToast(t('moments.toast.deleted'), {
      label: t('results.toast.undo'),
      onUndo: () => hidden.remove(moment),
      onCommit: () => void commit(moment),
    })
  }
  return { isHidden: hidden.has, remove }
}
