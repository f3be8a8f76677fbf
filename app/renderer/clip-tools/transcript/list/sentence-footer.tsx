/*
 * Sums up below the list how much is kept and cut, and names the keys that work there. The narrow
 * layout has a shorter summary, a shorter button label and no list of keys.
 */
import { SlidersHorizontalIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button, formatCompactDuration, Kbd } from '../../../design-system/index.ts'
import type { SentenceSummary } from '../sentences/sentence-blocks.ts'

/**
 * For display only: the keys are handled in useSentenceShortcuts, and a change there has to be
 * repeated here. Each action is also the end of a translation key, so a new one needs its text.
 * The word 'space' is translated, while the other keys are shown as written.
 */
const SENTENCE_SHORTCUTS = [
  { keys: ['space'], action: 'play' },
  { keys: ['←', '→'], action: 'sentence' },
  { keys: ['↵'], action: 'toggle' },
] as const

type SentenceFooterProps = {
  summary: SentenceSummary
  isNarrow: boolean
  /**
   * Null leaves the button out.
   */
  onOpenTimeline: (() => void) | null
}

export function SentenceFooter({ summary, isNarrow, onOpenTimeline }: SentenceFooterProps) {
  const { t } = useTranslation('collection_v2')
  const { kept, total, pausesCut, secondsKept, secondsCut: seconds } = summary
  // The count passed to i18next is the number of pauses, so that number chooses the plural form.
  // With no pause cut, another text is used that does not mention pauses.
  const longSummary =
    pausesCut > 0
      ? t('sentences.summary_pauses', { kept, total, count: pausesCut, seconds })
      : t('sentences.summary', { kept, total, seconds })
  return (
    <footer className="flex shrink-0 gap-2.5 border-t border-outline px-4 py-3 text-caption text-on-surface-muted max-lg:items-center max-lg:justify-between max-lg:py-2 lg:flex-col">
      <p aria-live="polite" className="font-medium text-on-surface tabular-nums">
        {isNarrow
          ? t('sentences.summary_short', {
              count: kept,
              duration: formatCompactDuration(secondsKept),
            })
          : longSummary}
      </p>
      {!isNarrow && (
        <ul
          aria-label={t('sentences.shortcuts.label')}
          className="flex flex-wrap gap-x-3 gap-y-1.5"
        >
          {SENTENCE_SHORTCUTS.map(({ keys, action }) => (
            <li key={action} className="flex items-center gap-1">
              {keys.map((key) => (
                <Kbd key={key} size="sm" variant="outline">
                  {key === 'space' ? t('sentences.shortcuts.space') : key}
                </Kbd>
              ))}
              <span className="ml-0.5">{t(`sentences.shortcuts.${action}`)}</span>
            </li>
          ))}
        </ul>
      )}
      {onOpenTimeline && (
        <Button size="sm" variant="tinted" intent="basic" onClick={onOpenTimeline}>
          <SlidersHorizontalIcon aria-hidden />
          {t(isNarrow ? 'trim.timeline_short' : 'trim.timeline')}
        </Button>
      )}
    </footer>
  )
}
