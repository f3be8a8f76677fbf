/*
 * Puts an input in a word's place and reports once how the correction ended. Enter and leaving the
 * field give the trimmed text, Escape the original one. When the field goes away, the word gets
 * the focus back if it was lost.
 */
import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { focusWordIfLost } from './word-focus.ts'

type FixFieldProps = {
  wordId: string
  text: string
  /** Null when nothing is to change. */
  onDone: (text: string | null) => void
}

export function FixField({ wordId, text, onDone }: FixFieldProps) {
  const { t } = useTranslation('collection_v2')
  const [typed, setTyped] = useState(text)
  const hasEnded = useRef(false)
  useEffect(() => () => focusWordIfLost(wordId), [wordId])

  // Taking the field away blurs it, which must not end it a second time.
  function end(result: string): void {
    if (hasEnded.current) return
    hasEnded.current = true
    // An emptied field gives '', which is not null, so the receiver has to decide what an empty
    // word means.
    onDone(result === text ? null : result)
  }

  function handleKey(event: KeyboardEvent): void {
    // Keys typed here must not count as keys of the list around the field.
    event.stopPropagation()
    // While an input method is composing, Enter confirms its text and must not end the field.
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Enter') end(typed.trim())
    if (event.key === 'Escape') end(text)
  }

  return (
    <input
      autoFocus
      aria-label={t('sentences.fix_word')}
      value={typed}
      className="mx-0.5 field-sizing-content max-w-full min-w-[1ch] rounded-[4px] bg-surface px-0.5 text-on-surface ring-2 ring-main outline-none"
      onChange={(event) => setTyped(event.target.value)}
      onFocus={(event) => event.target.select()}
      onBlur={() => end(typed.trim())}
      onKeyDown={handleKey}
      onClick={(event) => event.stopPropagation()}
    />
  )
}
