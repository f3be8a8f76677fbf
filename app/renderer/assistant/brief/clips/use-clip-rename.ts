import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import { useProjectRename } from '../../../features/clip-documents/index.ts'

/** Calls a finished clip something else at once, whatever becomes of its plan */
export function useClipRename(projectId: string): (title: string) => Promise<boolean> {
  const { t } = useTranslation('common', { keyPrefix: 'error' })
  const rename = useProjectRename(projectId)
  return async (written) => {
    const isSaved = await rename(written)
    const [title, description] = [t('update_error_title'), t('update_error_description')]
    if (!isSaved) showToast({ status: 'error', title, description })
    return isSaved
  }
}
