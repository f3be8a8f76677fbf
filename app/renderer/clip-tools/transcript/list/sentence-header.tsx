/*
 * Draws the head of the sentence list: a title with a hint, or on narrow layouts a tip that can be
 * dismissed, and below it the filter tabs. The editor owns the chosen filter and supplies the
 * counts, so the tabs keep no state here.
 */
import { useTranslation } from 'react-i18next'

import { Button, TabList } from '../../../design-system/index.ts'
import { createStoredFlag, useStoredFlag } from '../../stored-flag.ts'
import type { SentenceModel } from '../sentences/sentence-model.ts'
import type { SentenceEditor } from '../use-sentence-editor.ts'

/**
 * Created once for the module, so that all who read or set it share one flag.
 */
export const wordTapHintSeen = createStoredFlag('kavrix.collection.wordTapHintSeen')

type SentenceHeaderProps = {
  editor: SentenceEditor
  /**
   * Completes the translation keys of the hint and of the second tab, so each scope needs a text
   * for both.
   */
  scope: SentenceModel['scope']
  isNarrow: boolean
}

export function SentenceHeader({ editor, scope, isNarrow }: SentenceHeaderProps) {
  const { t } = useTranslation('collection_v2')
  const { total, kept } = editor.summary
  return (
    <div className="flex shrink-0 flex-col gap-2 px-4 pb-1">
      {isNarrow ? (
        <WordTapHint />
      ) : (
        <div className="flex flex-col gap-1">
          <h3 className="text-body-2 font-semibold">{t('sentences.title')}</h3>
          <p className="text-caption text-on-surface-muted">{t(`sentences.hint_${scope}`)}</p>
        </div>
      )}
      <TabList
        isFullWidth
        ariaLabel={t('sentences.title')}
        value={editor.filter}
        onChange={editor.setFilter}
        tabs={[
          { value: 'all', label: t('sentences.filter_all', { count: total }) },
          { value: 'kept', label: t(`sentences.filter_${scope}`, { count: kept }) },
        ]}
      />
    </div>
  )
}

/**
 * Dismissing sets the stored flag instead of local state, so the tip stays away when the header is
 * mounted again.
 */
function WordTapHint() {
  const { t } = useTranslation('collection_v2')
  if (useStoredFlag(wordTapHintSeen)) return null
  return (
    <div className="flex items-center gap-2 rounded-large bg-info-container py-1 pr-1 pl-3 text-caption text-on-info-container">
      <p className="flex-1">{t('sentences.word_tap_hint')}</p>
      <Button size="sm" variant="ghost" intent="info" onClick={() => wordTapHintSeen.set(true)}>
        {t('sentences.word_tap_hint_dismiss')}
      </Button>
    </div>
  )
}
