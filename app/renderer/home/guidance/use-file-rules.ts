import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { dismissToast, showToast } from '../../design-system/index.ts'
import {
  replaceSuggestion,
  suggestionOf,
  useSuggestionRequests,
} from '../../features/conversations/index.ts'
import { isAcceptedVideoFile, VIDEO_FORMATS_LABEL } from '../../features/uploads/index.ts'
import { checkDurationRule, type DurationRuleViolation } from './duration-rule.ts'

type Composer = {
  draft: string
  setDraft: (text: string) => void
  attachFiles: (files: readonly File[]) => void
}

const DURATION_NOTICES = {
  edit: {
    title: 'edit_title',
    description: 'edit_too_long',
    action: 'switch_to_clips',
    other: 'clips',
  },
  clips: {
    title: 'clips_title',
    description: 'clips_too_short',
    action: 'switch_to_edit',
    other: 'edit',
  },
} as const

/** Both notices take longer to read than the usual toast, and one of them holds the files. */
const NOTICE_MS = 12_000

/** Attaches only videos, and only those that fit the suggestion with which the draft begins. */
export function useFileRules(composer: Composer): (files: readonly File[]) => void {
  const { t } = useTranslation('workspace', { keyPrefix: 'home' })
  const requests = useSuggestionRequests()
  // The draft may have changed by the time a toast's action is pressed.
  const latest = useRef(composer)
  useEffect(() => {
    latest.current = composer
  })
  // The offer's action writes into this composer, so it goes with it.
  const dismissOffer = useRef(() => {})
  useEffect(() => () => dismissOffer.current(), [])

  function attachVideos(files: readonly File[]): void {
    const names = files.filter((file) => !isAcceptedVideoFile(file)).map(({ name }) => name)
    if (names.length > 0) {
      const description = t('video_only.description', {
        count: names.length,
        names: names.join(', '),
        formats: VIDEO_FORMATS_LABEL,
      })
      showToast(
        { status: 'alert', title: t('video_only.title'), description },
        { duration: NOTICE_MS },
      )
    }
    if (names.length < files.length) latest.current.attachFiles(files.filter(isAcceptedVideoFile))
  }

  function offerSwitch(
    { suggestion, minutes }: DurationRuleViolation,
    files: readonly File[],
  ): void {
    const { title, description, action, other } = DURATION_NOTICES[suggestion]
    const id = showToast(
      {
        status: 'alert',
        title: t(`duration_rule.${title}`),
        description: t(`duration_rule.${description}`, { minutes }),
        action: {
          label: t(`duration_rule.${action}`),
          onClick() {
            const { draft, setDraft } = latest.current
            setDraft(replaceSuggestion(requests[other], draft, Object.values(requests)))
            attachVideos(files)
          },
        },
      },
      { duration: NOTICE_MS },
    )
    dismissOffer.current = () => dismissToast(id)
  }

  return (files) => {
    const suggestion = suggestionOf(composer.draft, requests)
    if (!suggestion) return attachVideos(files)
    void checkDurationRule(suggestion, files).then((violation) =>
      violation ? offerSwitch(violation, files) : attachVideos(files),
    )
  }
}
