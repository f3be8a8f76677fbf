import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'

import { showToast } from '../../design-system/index.ts'
import { takeInterruptedWork, type WorkKind } from './running-work.ts'

const PLACES: Record<WorkKind, (subjectId: string) => string> = {
  upload: (conversationId) => `/assistant/${conversationId}`,
  export: (projectId) => `/editor/${projectId}`,
  delivery: () => '/calendar',
}

/** After a crash, says what was not finished and leads back to it. */
export function useInterruptedWorkToasts(): void {
  const { t } = useTranslation('shared')
  const navigate = useNavigate()
  useEffect(() => {
    for (const [kind, subjectId] of takeInterruptedWork()) {
      const onClick = () => void navigate(PLACES[kind](subjectId))
      showToast(
        {
          status: 'alert',
          title: t(`interrupted_work.${kind}.title`),
          description: t(`interrupted_work.${kind}.description`),
          action: { label: t(`interrupted_work.${kind}.action`), onClick },
        },
        { duration: Infinity },
      )
    }
  }, [t, navigate])
}
