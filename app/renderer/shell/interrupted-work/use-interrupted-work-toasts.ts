/*
 * Turns the notes left by a crash into toasts that stay until they are dismissed, each with a
 * button leading back to the place of the work. One hook gives a function that shows a single
 * toast; the other takes the leftover notes on mount, groups them by kind and shows them through
 * that function. Since taking a note removes it from storage, a later run of the effect doesn't
 * repeat a toast.
 */
import { useCallback, useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'

import { showToast } from '../../design-system/index.ts'
import { useAppLocale } from '../../foundation/locale/index.ts'
import { interruptionToastIdOf, takeInterruptedWork, type WorkKind } from './running-work.ts'

/** Several are named by one notice, as only the front one of a pile can be read. */
const SEVERAL: Partial<Record<WorkKind, 'downloads' | 'posts'>> = {
  download: 'downloads',
  post: 'posts',
}

/**
 * The plural places ignore the subject, as one notice then stands for several pieces of work.
 */
const PLACES: Record<WorkKind | 'message' | 'downloads' | 'posts', (subjectId: string) => string> =
  {
    upload: (conversationId) => `/assistant/${conversationId}`,
    message: (conversationId) => `/assistant/${conversationId}`,
    export: (projectId) => `/editor/${projectId}`,
    download: (projectId) => `/editor/${projectId}`,
    post: () => '/calendar',
    downloads: () => '/projects',
    posts: () => '/calendar',
  }

/** Says what was not finished, and leads back to it. */
export function useInterruptedWorkToast(): (
  kind: keyof typeof PLACES,
  subjectId: string,
  name?: string,
) => void {
  const { t } = useTranslation('shared')
  const navigate = useNavigate()
  // Kept stable between renders, since callers list it among the dependencies of their effects.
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
  const locale = useAppLocale()
  useEffect(() => {
    for (const [kind, notes] of Map.groupBy(takeInterruptedWork(), (note) => note.kind)) {
      // Names count once, and a note without a name goes by its subject. Two downloads of
      // "Walk.mp4" give a set of one, so they get a toast each instead of a joint one.
      const names = new Set(notes.map(({ subjectId, name = subjectId }) => name))
      const several = names.size > 1 && SEVERAL[kind]
      if (several) show(several, '', new Intl.ListFormat(locale).format(names))
      else for (const { subjectId, name } of notes) show(kind, subjectId, name)
    }
  }, [show, locale])
}
