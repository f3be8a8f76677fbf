import { ScissorsIcon, WandSparklesIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button } from '../../design-system/index.ts'
import {
  type CreationSuggestion,
  replaceSuggestion,
  SUGGESTION_PRODUCTS,
  useSuggestionRequests,
} from '../../features/conversations/index.ts'
import { icpOf, trackEvent } from '../../foundation/analytics/index.ts'
import type { CreatorType } from '../../foundation/api/index.ts'
import type { HomeComposerModel } from './use-desktop-composer.ts'

const SUGGESTION_ICONS = { clips: <ScissorsIcon />, edit: <WandSparklesIcon /> }

type ComposerSuggestionsProps = {
  suggestions: readonly CreationSuggestion[]
  creatorType: CreatorType | undefined
  composer: HomeComposerModel
  /** The request is written, and its video is still missing. */
  onVideoWanted: () => void
}

function hasVideoForSuggestion({ local, importedVideos, draft }: HomeComposerModel): boolean {
  return local.attachments.length + importedVideos.length > 0 || /https?:\/\/\S/i.test(draft)
}

export function ComposerSuggestions({
  suggestions,
  creatorType,
  composer,
  onVideoWanted,
}: ComposerSuggestionsProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'home.suggestions' })
  const requests = useSuggestionRequests()

  function choose(suggestion: CreationSuggestion): void {
    const hasVideo = hasVideoForSuggestion(composer)
    const icp = icpOf(creatorType)
    trackEvent({
      eventName: 'creation_suggestion_clicked',
      payload: {
        product: SUGGESTION_PRODUCTS[suggestion],
        has_video: hasVideo,
        ...(icp && { icp }),
      },
    })
    const text = replaceSuggestion(requests[suggestion], composer.draft, Object.values(requests))
    composer.setDraft(text)
    if (hasVideo) composer.send(text)
    else onVideoWanted()
  }

  return (
    <ul aria-label={t('label')} className="flex flex-wrap justify-center gap-2">
      {suggestions.map((suggestion) => (
        <li key={suggestion}>
          <Button
            variant="tinted"
            intent="basic"
            size="sm"
            shape="pill"
            className="bg-surface/70 px-4 font-medium text-on-surface dark:bg-surface/80 dark:hover:bg-surface dark:focus-visible:bg-surface dark:active:bg-surface"
            onClick={() => choose(suggestion)}
          >
            {SUGGESTION_ICONS[suggestion]}
            {t(`${suggestion}.label`)}
          </Button>
        </li>
      ))}
    </ul>
  )
}
