import { useCallback, useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'

import { showToast } from '../../design-system/index.ts'
import { interruptionToastIdOf, takeInterruptedWork, type WorkKind } from './running-work.ts'

const PLACES: Record<WorkKind | 'message', (subjectId: string) => string> = {
  upload: (conversationId) => `/assistant/${conversationId}`,
  message: (conversationId) => `/assistant/${conversationId}`,
  export: (projectId) => `/editor/${projectId}`,
  download: (projectId) => `/editor/${projectId}`,
  post: () => '/calendar',
}

/** Says what was not finished, and leads back to it. */
export function useInterruptedWorkToast(): (
  kind: keyof typeof PLACES,
  subjectId: string,
  name?: string,
) => void {
  const { t } = useTranslation('shared')
  const navigate = useNavigate()
  return useCallback(
    (kind, subjectId, name = subjectId) => {
      const onClick = () => void navigate(PLACES[kind](subjectId))
      showToast(
        {
          status: 'alert',
          title: t(`interrupted_work.${kind}.title`),
          description: t(`interrupted_work.${kind}.description`, { subject: name }),
          action: { label: t(`interrupted_work.${kind}.action`), onClick },
        },
        { id: interruptionToastIdOf(kind, subjectId), duration: Infinity },
      )
    },
    [t, navigate],
  )
}

/** For the work that a crash has ended. */
export function useInterruptedWorkToasts(): void {
  const show = useInterruptedWorkToast()
  useEffect(() => {
    for (const { kind, subjectId, name } of takeInterruptedWork()) show(kind, subjectId, name)
  }, [show])
}
