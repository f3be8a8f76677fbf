import { Fragment, type ReactNode } from 'react'

import { cn } from '../../design-system/index.ts'
import { isInRange, type Paragraph } from './sentence-edits.ts'
import type { WordRangeSelection } from './use-word-range-selection.ts'

type ParagraphTextProps = {
  paragraphs: readonly Paragraph[]
  words: WordRangeSelection
  /** Shown after the paragraph in which the selection ends. */
  actions: ReactNode
}

export function ParagraphText({ paragraphs, words, actions }: ParagraphTextProps) {
  return (
    <div className="flex flex-col gap-2" onPointerLeave={words.leave}>
      {paragraphs.map(({ key, at, tokens }) => (
        <Fragment key={key}>
          <div className="flex items-baseline gap-3">
            <span className="text-caption text-on-surface-muted tabular-nums">{at}</span>
            <p className="flex min-w-0 flex-wrap text-body-2">
              {tokens
                .filter(({ text }) => text !== '')
                .map(({ index, text, isCut, isFixed }) => (
                  <button
                    key={index}
                    type="button"
                    aria-pressed={isInRange(index, words.shown)}
                    onClick={() => words.pick(index)}
                    onPointerEnter={() => words.hoverOver(index)}
                    className={cn(
                      'focus-ring p-0.5 text-left hover:bg-surface-variant aria-pressed:bg-main-container',
                      isFixed && 'text-success',
                      isCut && 'text-on-surface-muted line-through',
                    )}
                  >
                    {text}
                  </button>
                ))}
            </p>
          </div>
          {tokens.some(({ index }) => index === words.selection?.end) && actions}
        </Fragment>
      ))}
    </div>
  )
}
