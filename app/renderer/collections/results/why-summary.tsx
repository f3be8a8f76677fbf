import { XIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { IconButton } from '../../design-system/index.ts'
import type { CollectionResults } from '../../features/collection-results/index.ts'
import { useAppLocale } from '../../foundation/locale/index.ts'
import type { CollectionScreen } from '../screen/index.ts'

/** Its text begins with a dot, which stands before the lines that follow. */
const POINT = 'pl-2 -indent-2'

const agentClipCountOf = ({ clips }: CollectionResults) =>
  clips.filter(({ isCustom }) => !isCustom).length

/** The summary is for a finished run that made both an edited video and clips. */
export function useWhySummary({ collection, results }: CollectionScreen) {
  const [isDismissed, setDismissed] = useState(false)
  const applies =
    collection.status !== 'BUILDING' && results.edited.length > 0 && agentClipCountOf(results) > 0
  return {
    isShown: applies && !isDismissed,
    canReopen: applies && isDismissed,
    dismiss: () => setDismissed(true),
    reopen: () => setDismissed(false),
  }
}

export function WhySummary({
  results,
  onDismiss,
}: {
  results: CollectionResults
  onDismiss: () => void
}) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'why' })
  const locale = useAppLocale()
  const [isExplained, setExplained] = useState(false)
  const count = agentClipCountOf(results)
  const items: string[] = results.edited.map(({ orientation }) => t(`item_edited_${orientation}`))
  if (count > 0) items.push(t('item_clips', { count }))
  return (
    <section className="relative mx-3 mb-1 flex shrink-0 flex-col items-start gap-1 rounded-extra-large border border-outline bg-surface p-3 text-caption text-on-surface-muted">
      <h2 className="pr-6 text-body-2 font-semibold text-on-surface">{t('title')}</h2>
      <IconButton
        size="xs"
        variant="ghost"
        aria-label={t('dismiss')}
        className="absolute top-2 right-2"
        onClick={onDismiss}
      >
        <XIcon />
      </IconButton>
      <p>{t('summary', { list: new Intl.ListFormat(locale).format(items) })}</p>
      <button
        type="button"
        aria-expanded={isExplained}
        className="focus-ring rounded-medium font-semibold text-main hover:underline"
        onClick={() => setExplained(!isExplained)}
      >
        {t('why_this')}
      </button>
      {isExplained && (
        <>
          <p className="mt-1 font-semibold text-on-surface">{t('seen_title')}</p>
          <p className={POINT}>{t('seen_speech')}</p>
          {count > 0 && <p className={POINT}>{t('seen_moments', { count })}</p>}
          {results.edited.length > 0 && <p className={POINT}>{t('seen_long')}</p>}
        </>
      )}
    </section>
  )
}
