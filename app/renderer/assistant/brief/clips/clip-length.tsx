import { MinusIcon, PlusIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import type { ForeseenResult } from '../../../foundation/api/index.ts'
import { ActionButton } from './action-button.tsx'
import { type LengthStep, placesAfter } from './chosen-length.ts'
import { lengthMsOf, lengthTextOf } from './result-length.ts'

const MINUTE_MS = 60_000

type ClipLengthProps = {
  clip: ForeseenResult
  isHidden?: boolean
  /** With the sentences that it says then, by their places */
  onChoose: (places: number[]) => void
}

/** How long a clip is: each step takes out what its story can best do without, or brings back what went last. */
export function ClipLength({ clip, isHidden, onChoose }: ClipLengthProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips.length' })
  const stepTo = (step: LengthStep) => {
    const places = placesAfter(clip, step)
    return places && (() => onChoose(places))
  }
  const [shorter, longer, whole] = [stepTo('shorter'), stepTo('longer'), stepTo('whole')]
  if (!shorter && !longer) return null
  const isOfMinutes = lengthMsOf(clip.story!.sentences) >= MINUTE_MS
  return (
    <div
      role="group"
      aria-label={t('label')}
      className={cn(
        'flex min-w-0 items-center text-caption text-on-surface-muted',
        isHidden && 'invisible',
      )}
    >
      {/* Nothing moves from under the hand, whatever a click changes. */}
      <button
        type="button"
        className={cn(
          'focus-ring h-7 min-w-0 truncate rounded-large px-1.5 transition-colors hover:text-on-surface',
          !whole && 'invisible',
        )}
        onClick={whole}
      >
        {t('whole')}
      </button>
      <ActionButton label={t('shorter')} icon={MinusIcon} onPress={shorter} />
      <output
        className={cn('shrink-0 text-center tabular-nums', isOfMinutes ? 'min-w-17' : 'min-w-8')}
      >
        {lengthTextOf(clip)}
      </output>
      <ActionButton label={t('longer')} icon={PlusIcon} onPress={longer} />
    </div>
  )
}
