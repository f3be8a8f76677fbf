import { X } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, Checkbox, IconButton, Textarea } from '../../design-system/index.ts'
import { cutStateOf, type Token } from './sentence-edits.ts'
import type { WordRangeSelection } from './use-word-range-selection.ts'

const PRIMARY = { size: 'sm' } as const
const SECONDARY = { size: 'sm', variant: 'tinted', intent: 'basic' } as const

type TextSelectionActionsProps = {
  tokens: readonly Token[]
  words: WordRangeSelection
  onSetCut: (isCut: boolean) => void
  onSaveFix: (text: string, isEverywhere: boolean) => void
}

export function TextSelectionActions(props: TextSelectionActionsProps) {
  const { tokens, words, onSetCut, onSaveFix } = props
  const { t } = useTranslation('collection_v2')
  const written = tokens.map(({ text }) => text).filter(Boolean)
  const text = written.join(' ')
  const cutState = cutStateOf(tokens)
  return (
    <div className="flex flex-col gap-3 rounded-extra-large bg-surface-variant p-3">
      <div className="flex items-center justify-between gap-2">
        <p className="truncate text-caption text-on-surface-muted">
          {t('text.words', { count: written.length })} · «{text}»
        </p>
        <IconButton
          size="xs"
          variant="ghost"
          intent="neutral"
          aria-label={t('text.clear_selection')}
          onClick={words.clear}
        >
          <X />
        </IconButton>
      </div>
      {words.isFixing ? (
        <FixForm text={text} onSave={onSaveFix} onCancel={() => words.setIsFixing(false)} />
      ) : (
        <div className="flex flex-wrap gap-2">
          {cutState !== 'none' && (
            <Button {...PRIMARY} onClick={() => onSetCut(false)}>
              {t(cutState === 'all' ? 'text.restore' : 'text.restore_cut')}
            </Button>
          )}
          {cutState !== 'all' && (
            <Button {...(cutState === 'none' ? PRIMARY : SECONDARY)} onClick={() => onSetCut(true)}>
              {t(cutState === 'none' ? 'text.cut' : 'text.cut_all')}
            </Button>
          )}
          {cutState === 'none' && (
            <Button {...SECONDARY} disabled={!text} onClick={() => words.setIsFixing(true)}>
              {t('text.fix')}
            </Button>
          )}
        </div>
      )}
    </div>
  )
}

type FixFormProps = {
  text: string
  onSave: TextSelectionActionsProps['onSaveFix']
  onCancel: () => void
}

function FixForm({ text, onSave, onCancel }: FixFormProps) {
  const { t } = useTranslation('collection_v2')
  const [typed, setTyped] = useState(text)
  const [isEverywhere, setEverywhere] = useState(true)
  return (
    <>
      <label className="flex flex-col gap-1.5 text-caption-highlight">
        {t('text.fix_label', { text: `«${text}»` })}
        <Textarea rows={3} autoFocus isResizable={false} value={typed} onValueChange={setTyped} />
      </label>
      <label className="flex items-center gap-2 text-body-2">
        <Checkbox checked={isEverywhere} onCheckedChange={setEverywhere} />
        {t('text.fix_everywhere')}
      </label>
      <div className="flex justify-end gap-2">
        <Button {...SECONDARY} onClick={onCancel}>
          {t('common.cancel')}
        </Button>
        <Button {...PRIMARY} disabled={!typed.trim()} onClick={() => onSave(typed, isEverywhere)}>
          {t('text.save')}
        </Button>
      </div>
    </>
  )
}
