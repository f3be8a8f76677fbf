/*
 * Shows a time as a button that becomes a text field when clicked. The draft decides which of the
 * two is rendered: null means the button, a string means the field. Enter or leaving the field
 * commits the draft, Escape drops it.
 */
import { useId, useState } from 'react'

import { cn } from '../../../design-system/index.ts'
import { formatTrimDuration, formatTrimTimecode, parseTrimTimecode } from '../model/index.ts'

type TimecodeFieldProps = {
  label: string
  /**
   * In seconds.
   */
  value: number
  /**
   * Without it the button is disabled, so the time can only be read.
   */
  onChange?: (seconds: number) => void
  /**
   * Changes the format as well as the colour: the value is then written as a duration.
   */
  highlighted?: boolean
}

const TIME = 'focus-ring h-8 w-24 rounded-large text-center text-body-1 font-semibold tabular-nums'

export function TimecodeField({ label, value, onChange, highlighted }: TimecodeFieldProps) {
  const id = useId()
  // An emptied field is an empty string, not null, and so stays open.
  const [draft, setDraft] = useState<string | null>(null)
  const timecode = formatTrimTimecode(value)

  // Closes the field in every case. Text that cannot be parsed gives null and leaves the value as
  // it was.
  function commit(): void {
    setDraft(null)
    // The text shows whole seconds: taking it back unchanged would move the cut.
    const seconds = draft === null || draft === timecode ? null : parseTrimTimecode(draft)
    if (seconds !== null) onChange?.(seconds)
  }

  return (
    <div className="flex flex-col items-center px-3">
      <span id={id} className="text-caption text-on-surface-muted">
        {label}
      </span>
      {draft === null ? (
        <button
          type="button"
          id={`${id}-time`}
          aria-labelledby={`${id} ${id}-time`}
          disabled={!onChange}
          className={cn(
            TIME,
            'enabled:cursor-text enabled:hover:bg-panel-hovered',
            highlighted && 'text-main',
          )}
          onClick={() => setDraft(timecode)}
        >
          {highlighted ? formatTrimDuration(value) : timecode}
        </button>
      ) : (
        <input
          autoFocus
          aria-labelledby={id}
          value={draft}
          className={cn(TIME, 'bg-surface-variant')}
          onFocus={(event) => event.target.select()}
          onChange={(event) => setDraft(event.target.value)}
          onBlur={commit}
          onKeyDown={(event) => {
            if (event.key === 'Enter') commit()
            if (event.key !== 'Escape') return
            // Escape here is meant for the draft alone, so handlers further up do not get this
            // event.
            event.stopPropagation()
            setDraft(null)
          }}
        />
      )}
    </div>
  )
}
