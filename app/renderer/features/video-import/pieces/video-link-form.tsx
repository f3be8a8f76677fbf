/*
 * Renders a one-line form for pasting a video link. The parent owns the text and the error, while
 * the form trims the text and reports it on submit, unless it is blank or an import is running.
 * One note under the field shows either the error or the hint.
 */
import { LinkIcon } from 'lucide-react'
import { type FormEvent, useId } from 'react'

import { Button, cn, InputGroup, TextField } from '../../../design-system/index.ts'

type VideoLinkFormProps = {
  value: string
  onValueChange: (value: string) => void
  /** With the trimmed text, which is never empty. */
  onSubmit: (link: string) => void
  label: string
  isLabelShown?: boolean
  placeholder: string
  submitLabel: string
  /**
   * Null, not an empty string, stands for no error: an empty one would still mark the field
   * invalid and suppress the hint.
   */
  error: string | null
  hint?: string
  isBusy?: boolean
}

export function VideoLinkForm({
  value,
  onValueChange,
  onSubmit,
  label,
  isLabelShown,
  placeholder,
  submitLabel,
  error,
  hint,
  isBusy,
}: VideoLinkFormProps) {
  const id = useId()
  const link = value.trim()
  // An error takes the place of the hint, and the field points to the note by id only while there
  // is one.
  const note = error ?? hint

  function submit(event: FormEvent): void {
    // Without this the browser would submit the form itself and load a page.
    event.preventDefault()
    // React carries the event out of the dialog's portal, up to a composer that would send its message.
    event.stopPropagation()
    // Guards the callback apart from the button's state: "  " trims to an empty text and goes no
    // further.
    if (link && !isBusy) onSubmit(link)
  }

  // `type="url"` is there for its keyboard and meaning; `noValidate` turns off the browser's own
  // check, so that a text such as "nonsense" reaches `onSubmit` and is answered in the note.
  return (
    <form noValidate onSubmit={submit} className="flex flex-col gap-1.5">
      <label htmlFor={id} className={isLabelShown ? 'text-body-2 font-semibold' : 'sr-only'}>
        {label}
      </label>
      <div className="flex gap-2">
        <InputGroup leadingIcon={<LinkIcon />} state={error ? 'error' : undefined}>
          <TextField
            id={id}
            type="url"
            inputMode="url"
            autoFocus
            autoComplete="off"
            spellCheck={false}
            value={value}
            onValueChange={onValueChange}
            placeholder={placeholder}
            aria-invalid={error !== null}
            aria-describedby={note ? `${id}-note` : undefined}
          />
        </InputGroup>
        <Button type="submit" size="sm" className="h-auto px-4" disabled={!link} isLoading={isBusy}>
          {submitLabel}
        </Button>
      </div>
      {note && (
        <p
          id={`${id}-note`}
          role={error ? 'alert' : undefined}
          className={cn('text-caption', error ? 'text-error' : 'text-on-surface-muted')}
        >
          {note}
        </p>
      )}
    </form>
  )
}
