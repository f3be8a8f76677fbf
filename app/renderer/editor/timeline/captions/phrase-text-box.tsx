/*
 * Edits a phrase's text in place, in an uncontrolled textarea. Enter stores the text if it
 * differs, while Escape or losing focus closes the box without storing.
 */
import { type KeyboardEvent, useEffect, useRef, useState } from 'react'

import { captionWordsOf } from '../../captions/index.ts'
import { useTimeline } from '../state/index.ts'
import type { LanePhrase } from './lane-phrases.ts'
import { retypePhrase } from './phrase-actions.tsx'

export function PhraseTextBox({ phrase, onClose }: { phrase: LanePhrase; onClose: () => void }) {
  const { host } = useTimeline()
  const box = useRef<HTMLTextAreaElement>(null)
  // Taken once on opening. A stored break becomes a newline and other words end in a space, with
  // the trailing one trimmed.
  const [stored] = useState(() =>
    captionWordsOf(host.project, phrase.clip)
      .slice(phrase.first, phrase.first + phrase.count)
      .map(({ text, lineBreak }) => text + (lineBreak ? '\n' : ' '))
      .join('')
      .trimEnd(),
  )
  useEffect(() => {
    // `preventScroll` keeps the timeline from jumping to the box.
    box.current!.focus({ preventScroll: true })
    box.current!.select()
  }, [])

  function onKeyDown(event: KeyboardEvent<HTMLTextAreaElement>): void {
    // Keeps typed keys from key handlers further out.
    event.stopPropagation()
    // During composition Enter confirms the input method's candidate and must not submit.
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Escape') onClose()
    if (event.key !== 'Enter' || event.shiftKey) return
    event.preventDefault()
    const { value } = event.currentTarget
    onClose()
    if (value !== stored) retypePhrase(host, phrase, value)
  }

  return (
    <textarea
      ref={box}
      aria-label={phrase.text}
      defaultValue={stored}
      className="absolute top-0 left-0 field-sizing-content min-w-[max(100%,6rem)] resize-none rounded-medium bg-surface-variant-2 px-2 py-[4.5px] text-small whitespace-pre text-on-surface shadow-medium ring-2 ring-main outline-none select-text ring-inset"
      onKeyDown={onKeyDown}
      onBlur={onClose}
    />
  )
}
