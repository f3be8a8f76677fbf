import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import type { EditorHost } from '../host/index.ts'

/** Says why nothing can be added, before the person has recorded or chosen anything. */
export function useMayAddMedia({ isViewOnly }: Pick<EditorHost, 'isViewOnly'>): () => boolean {
  const { t } = useTranslation('editor', { keyPrefix: 'view_only' })
  return () => {
    if (!isViewOnly) return true
    const notice = { status: 'alert', title: t('title'), description: t('hint') } as const
    showToast(notice, { id: 'view-only' })
    return false
  }
}
