/*
 * Shows a clip's row and lays a text field over it while its title is being written. Enter, Escape
 * and a click elsewhere all end in the same way: the field loses the focus, and its blur decides
 * whether there is anything to save. The row stays mounted but invisible beneath, so the layout
 * doesn't move. After a failed save the field stays with what was written.
 */
import { PencilIcon } from 'lucide-react'
import { type KeyboardEvent, type ReactNode, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'

import { cn, TextField } from '../../../design-system/index.ts'
import { LONGEST_TITLE, titleIn } from '../../../foundation/api/index.ts'
import { ActionButton } from './action-button.tsx'

type ClipTitleProps = {
  title: string
  picture: ReactNode
  /** Missing where nobody may write over it. False where that can't be saved: what was written stays, to be tried again. */
  onWrite?: (title: string) => void | Promise<boolean>
  /** Its row */
  children: ReactNode
}

/** What a clip is called, to write over it in its row */
export function ClipTitle({ title, picture, onWrite, children }: ClipTitleProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips' })
  // Undefined means that nobody is writing. An empty string is an open field that has been
  // cleared.
  const [written, setWritten] = useState<string>()
  const openRef = useRef<HTMLButtonElement>(null)
  const fieldRef = useRef<HTMLInputElement>(null)
  const isIn = (ref: typeof openRef | typeof fieldRef): boolean =>
    ref.current === document.activeElement
  const press = (event: KeyboardEvent<HTMLInputElement>): void => {
    // While an input method is composing, Enter and Escape belong to it and must not end the
    // title.
    if (event.nativeEvent.isComposing || !['Enter', 'Escape'].includes(event.key)) return
    event.preventDefault()
    event.stopPropagation()
    if (event.repeat) return
    // The blur below runs at once and reads the written title from the latest render. Without
    // flushSync it would still see the dropped text and save it.
    if (event.key === 'Escape') flushSync(() => setWritten(title))
    // It ends with that.
    openRef.current?.focus()
  }
  const end = async (): Promise<void> => {
    const next = titleIn(written ?? '')
    const isNew = next !== '' && next !== title
    // Only an explicit false counts as failed, so a handler that returns nothing has saved. A
    // blank or unchanged title isn't handed on at all, and the field just closes.
    const isSaved = !isNew || (await onWrite?.(next)) !== false
    // Whoever writes on meanwhile ends that later.
    if (isSaved && !isIn(fieldRef)) setWritten((now) => (now === written ? undefined : now))
    else if (isIn(openRef)) fieldRef.current?.focus()
  }
  const open = (): void => {
    // After a failed or unfinished save the text is still there and is kept. On a first opening
    // there is no field to focus yet, and autoFocus does that once it is mounted.
    setWritten((now) => now ?? title)
    fieldRef.current?.focus()
  }
  return (
    <div className="relative min-w-0 flex-1 rounded-extra-large bg-inherit">
      <div className={cn('flex', written !== undefined && 'invisible')}>{children}</div>
      {onWrite && (
        <span className="absolute inset-y-1 right-9 flex items-center bg-inherit opacity-0 transition-opacity group-hover/clip:opacity-100 focus-within:opacity-100 pointer-coarse:opacity-100">
          <ActionButton
            ref={openRef}
            label={t('rename', { title })}
            icon={PencilIcon}
            onPress={open}
            // A key that is still held has ended the title, and begins no other one.
            onKeyDown={(event) => event.repeat && event.key === 'Enter' && event.preventDefault()}
          />
        </span>
      )}
      {written !== undefined && (
        <div className="absolute inset-0 flex items-center gap-3 rounded-extra-large bg-inherit p-2">
          {picture}
          <TextField
            ref={fieldRef}
            autoFocus
            className="h-9 min-w-0 flex-1 border-outline shadow-none"
            aria-label={t('called')}
            value={written}
            maxLength={LONGEST_TITLE}
            onFocus={(event) => event.currentTarget.select()}
            onValueChange={setWritten}
            onKeyDown={press}
            onBlur={() => void end()}
          />
        </div>
      )}
    </div>
  )
}
