/*
 * Asks for a name in a dialog, checks it and hands it trimmed to the caller's task. The outer
 * component controls opening and gives the form a key made from the current name, so another name
 * starts a fresh form. The inner form holds the typed text and the state of the running task. A
 * task that succeeds closes the dialog, while a failed one leaves it open with the text and
 * returns the focus to the field.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  type ButtonProps,
  cn,
  DialogBody,
  DialogFooter,
  FieldLabel,
  FormField,
  ResponsiveDialog,
  TextField,
  useSingleTask,
} from '../../design-system/index.ts'
import { CountedTextInput } from './counted-text-input.tsx'
import { useHeldWhileClosing } from './use-held-while-closing.ts'

export type NameValidation = 'non-empty' | 'changed' | 'non-empty-changed'

const TITLE_LOOKS = {
  display: 'text-display',
  'headline-1': 'text-headline-1',
  'headline-2': 'text-headline-2',
  'body-1': 'text-body-1',
  'body-2': 'text-body-2',
}

export type RenameDialogProps = RenameFormProps & {
  open: boolean
  nested?: boolean | number
}

type RenameFormProps = {
  onOpenChange: (open: boolean) => void
  /** Gets the name without the spaces around it. The dialog closes once it has completed. */
  onSubmit: (name: string) => unknown
  /**
   * What the field starts with, and what a changed name is compared against.
   */
  currentValue?: string
  isLoading?: boolean
  maxLength?: number
  showCharacterCount?: boolean
  /**
   * Without one no name is valid, and the submit button stays disabled.
   */
  validationType?: NameValidation
  title: string
  description?: ReactNode
  inputLabel: string
  inputPlaceholder?: string
  submitLabel: string
  titleVariant?: keyof typeof TITLE_LOOKS
  submitButtonIntent?: ButtonProps['intent']
}

/** Asks for one name. */
export function RenameDialog({ open, nested, currentValue = '', ...form }: RenameDialogProps) {
  const { t } = useTranslation('common')
  // Callers may drop the name as they close. Holding it keeps the key the same, so the form isn't
  // replaced by an empty one while the dialog is still closing.
  const value = useHeldWhileClosing(open, currentValue)
  return (
    <ResponsiveDialog
      open={open}
      onOpenChange={form.onOpenChange}
      nested={nested}
      raiseAboveModal={Boolean(nested)}
      title={form.title}
      closeButtonAriaLabel={t('cancel')}
    >
      <RenameForm key={value} currentValue={value} {...form} />
    </ResponsiveDialog>
  )
}

function RenameForm({
  onOpenChange,
  onSubmit,
  currentValue = '',
  isLoading = false,
  maxLength = 50,
  showCharacterCount = true,
  validationType,
  title,
  description,
  inputLabel,
  inputPlaceholder,
  submitLabel,
  titleVariant = 'headline-2',
  submitButtonIntent = 'main',
}: RenameFormProps) {
  const { t } = useTranslation('common')
  // `useState` reads the current name on mount only; a later one gets in through the changed key.
  const [value, setValue] = useState(currentValue)
  const { isRunning, hasFailed, run } = useSingleTask()
  const isBusy = isLoading || isRunning
  // Validation and submit use the trimmed name, while the field and its counter keep the text as
  // typed.
  const name = value.trim()
  const isValid = isValidName(name, currentValue, validationType)
  // The dialog focuses its first field by itself, and remembers where the focus was.
  const field = {
    value,
    maxLength,
    disabled: isBusy,
    placeholder: inputPlaceholder,
  }

  // The browser has taken the focus from the field while it was disabled.
  const form = useRef<HTMLFormElement>(null)
  // Waits for both: a failure to answer, and the end of the busy state, since a disabled input
  // can't take the focus. `querySelector` finds the single input in either layout, with or without
  // the counter.
  useEffect(() => {
    if (hasFailed && !isBusy) form.current?.querySelector('input')?.focus()
  }, [hasFailed, isBusy])

  return (
    <form
      ref={form}
      className="flex min-h-0 flex-col"
      onSubmit={(event) => {
        // Otherwise the browser would submit the form itself and load a page.
        event.preventDefault()
        if (!isValid || isBusy) return
        // Closing is the second step, reached after `onSubmit` has completed. If it rejects, the
        // dialog stays open for another try.
        void run(
          () => onSubmit(name),
          () => onOpenChange(false),
        )
      }}
    >
      <header className="pr-10">
        {/* Screen readers have the dialog's own title. */}
        <p aria-hidden className={cn(TITLE_LOOKS[titleVariant], 'font-semibold text-balance')}>
          {title}
        </p>
        {description && <p className="mt-2 text-body-2 text-on-surface-muted">{description}</p>}
      </header>
      <DialogBody inset className="pt-5">
        {showCharacterCount ? (
          <CountedTextInput label={inputLabel} onChange={setValue} {...field} />
        ) : (
          <FormField>
            <FieldLabel>{inputLabel}</FieldLabel>
            <TextField onValueChange={setValue} {...field} />
          </FormField>
        )}
      </DialogBody>
      <DialogFooter className="grid grid-cols-2 pt-6">
        <Button variant="tinted" intent="basic" onClick={() => onOpenChange(false)}>
          {t('cancel')}
        </Button>
        <Button type="submit" intent={submitButtonIntent} disabled={!isValid} isLoading={isBusy}>
          {submitLabel}
        </Button>
      </DialogFooter>
    </form>
  )
}

/** Takes the name without the spaces around it. */
function isValidName(
  name: string,
  currentValue: string,
  validation: NameValidation | undefined,
): boolean {
  switch (validation) {
    case 'non-empty':
      return name !== ''
    case 'changed':
      // An empty name passes here if the current one isn't empty.
      return name !== currentValue
    case 'non-empty-changed':
      // With "Walk" as the current name, "  Walk " is trimmed to "Walk" and refused, as are blanks
      // alone, while "Walks" passes.
      return name !== '' && name !== currentValue
    case undefined:
      return false
  }
}
