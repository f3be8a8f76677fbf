import { useTranslation } from 'react-i18next'

import { Button, showUndoToast, Spinner } from '../../design-system/index.ts'
import { type CollectionResult, isEditedResult } from '../../features/collection-results/index.ts'
import type { ClipSentence, TranscriptStatus } from '../studio/index.ts'
import { ParagraphText } from './paragraph-text.tsx'
import {
  cutStateOf,
  isInRange,
  type SentenceEdits,
  toParagraphTokens,
  withCut,
  withFix,
} from './sentence-edits.ts'
import { TextSelectionActions } from './text-selection-actions.tsx'
import { useWordRangeSelection } from './use-word-range-selection.ts'

type TextPanelProps = {
  result: CollectionResult
  hasSiblingVersion: boolean
  edits: SentenceEdits
  sentences: readonly ClipSentence[] | null
  transcriptStatus: TranscriptStatus
  onChange: (edits: SentenceEdits) => void
}

const STATUS_TEXTS = {
  loading: 'transcript.reading',
  failed: 'transcript.failed',
  missing: 'sentences.silent_video',
  silent: 'sentences.silent_video',
  ready: 'sentences.no_speech_edited',
} as const

export function TextPanel(props: TextPanelProps) {
  const { result, hasSiblingVersion, sentences, transcriptStatus } = props
  const { t } = useTranslation('collection_v2')
  return (
    <div className="scrollbar-thin scroll-column flex min-h-0 flex-1 flex-col gap-3 py-4">
      {isEditedResult(result) && hasSiblingVersion && (
        <p className="text-caption text-on-surface-muted">{t('sentences.shared_cuts')}</p>
      )}
      {sentences?.length ? (
        <EditableText {...props} sentences={sentences} />
      ) : (
        <p role="status" className="flex items-center gap-2 text-body-2 text-on-surface-muted">
          {transcriptStatus === 'loading' && <Spinner size="sm" />}
          {t(STATUS_TEXTS[transcriptStatus])}
        </p>
      )}
    </div>
  )
}

function EditableText(props: TextPanelProps & { sentences: readonly ClipSentence[] }) {
  const { sentences, edits, onChange } = props
  const { t } = useTranslation('collection_v2')
  const words = useWordRangeSelection()
  const paragraphs = toParagraphTokens(sentences, edits)
  const tokens = paragraphs.flatMap((paragraph) => paragraph.tokens)
  const selected = tokens.filter(({ index }) => isInRange(index, words.selection))
  const cutCount = paragraphs.filter((each) => cutStateOf(each.tokens) === 'all').length

  function store(next: SentenceEdits, said: string): void {
    onChange(next)
    words.clear()
    showUndoToast(said, { label: t('results.toast.undo'), onUndo: () => onChange(edits) })
  }
  const setCut = (isCut: boolean) =>
    store(withCut(edits, selected, isCut), t(isCut ? 'text.toast_cut' : 'text.toast_restored'))
  const fix = (text: string, isEverywhere: boolean) =>
    store(
      withFix(edits, selected, text),
      t(isEverywhere ? 'text.toast_fixed_everywhere' : 'text.toast_fixed_here'),
    )
  const reset = () => store({ wordCuts: {}, wordFixes: {} }, t('text.toast_reset'))

  return (
    <>
      <div className="flex min-h-9 shrink-0 items-center justify-between gap-3">
        <p className="text-body-2">{t('text.summary', { sentences: cutCount, pauses: 0 })}</p>
        {tokens.some(({ isCut, isFixed }) => isCut || isFixed) && (
          <Button size="sm" variant="ghost" onClick={reset}>
            {t('text.reset')}
          </Button>
        )}
      </div>
      {/* The longer hint keeps its room, or the words would move between the two clicks. */}
      <div className="grid text-caption text-on-surface-muted *:col-start-1 *:row-start-1">
        <p aria-hidden className="invisible">
          {t('text.hint_start')}
        </p>
        <p aria-live="polite">{t(words.isPicking ? 'text.hint_end' : 'text.hint_start')}</p>
      </div>
      <ParagraphText
        paragraphs={paragraphs}
        words={words}
        actions={
          <TextSelectionActions tokens={selected} words={words} onSetCut={setCut} onSaveFix={fix} />
        }
      />
      <p className="text-caption text-on-surface-muted">{t('text.footer')}</p>
    </>
  )
}
